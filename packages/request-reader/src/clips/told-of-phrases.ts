import type { Sequence } from '../layers.ts'
import type { KnownStory } from './known-story.ts'
import type { Phrase, Phrases } from './phrases.ts'

/** Of each kind of phrase, how near it is to a story, and how much nearer than to any other one */
const TOLD = 4
const STEP = 4

/** How near a phrase is to each story */
const nearnessOf = ({ text }: Phrase, stories: KnownStory[]): number[] =>
  stories.map(({ nearness }) => nearness?.[text] ?? 0)

/** What phrases have to do with each story, by the stories, and there by the words */
export function toldOfPhrases(
  count: number,
  { marked, clauses }: Phrases,
  stories: KnownStory[],
): Sequence[] {
  const told = stories.map(() => Array.from({ length: count }, () => new Float32Array(TOLD)))
  for (const [kind, phrases] of [marked, clauses].entries())
    for (const phrase of phrases) {
      const near = nearnessOf(phrase, stories)
      for (const [story, own] of near.entries()) {
        const others = Math.max(...near.filter((_, at) => at !== story))
        for (const ofWord of told[story]!.slice(phrase.first, phrase.behind))
          ofWord.set([own / STEP, Number.isFinite(others) ? (own - others) / STEP : 0], 2 * kind)
      }
    }
  return told
}
