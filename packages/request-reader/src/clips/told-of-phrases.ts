import type { Sequence } from '../layers.ts'
import type { KnownStory } from './known-story.ts'
import type { Phrases } from './phrases.ts'
import { saidWordsIn, sharesSaid } from './said-words.ts'

/** Of each kind of phrase, how much of it a story says, and how near it is to what is told there */
const TOLD = 8
const NEARNESS = 4
const STEP = 4

/** Of each story, and how much more than of any other one */
function besideOthers(values: number[]): [number, number][] {
  return values.map((own, at) => {
    const others = Math.max(...values.filter((_, other) => other !== at))
    return [own, Number.isFinite(others) ? own - others : 0]
  })
}

/** What phrases have to do with each story, by the stories, and there by the words */
export function toldOfPhrases(
  count: number,
  { marked, clauses }: Phrases,
  stories: KnownStory[],
): Sequence[] {
  const said = stories.map((story) => saidWordsIn(story.said))
  const told = stories.map(() => Array.from({ length: count }, () => new Float32Array(TOLD)))
  for (const [kind, phrases] of [marked, clauses].entries())
    for (const { first, behind, text } of phrases) {
      const near = stories.map(({ nearness }) => (nearness?.[text] ?? 0) / STEP)
      const ofEach = [
        { at: 2 * kind, values: besideOthers(sharesSaid(text, said)) },
        { at: NEARNESS + 2 * kind, values: besideOthers(near) },
      ]
      for (const [story, ofWords] of told.entries())
        for (const ofWord of ofWords.slice(first, behind))
          for (const { at, values } of ofEach) ofWord.set(values[story]!, at)
    }
  return told
}
