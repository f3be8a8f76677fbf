import type { Stretch } from '../../choosing/index.ts'
import { stemOf, wordsIn } from '../../english/words.ts'
import type { SpokenWord } from '../../media/speech.ts'
import { inDigits, type Place } from '../../requests/index.ts'

const stemsOf = (text: string): string[] => wordsIn(inDigits(text)).map(stemOf)

/** Some words are heard wrongly, or were typed from memory. */
const LEAST_ALIKE = 0.6
/** Words that are heard in between */
const SLACK = 2

/** The places of the first and the last of some words in what is said; nothing where nobody says them. */
function placesSaid(spoken: string[], said: string, earliest: number) {
  const stems = stemsOf(said)
  let best = { alike: 0, first: 0, last: 0 }
  for (let first = earliest; first < spoken.length; first++) {
    if (!stems.slice(0, 1 + SLACK).includes(spoken[first]!)) continue
    let [alike, next, last] = [0, 0, first]
    for (let at = first; at < first + stems.length + SLACK && next < stems.length; at++) {
      const found = stems.indexOf(spoken[at]!, next)
      if (found >= 0 && found <= next + SLACK) [alike, next, last] = [alike + 1, found + 1, at]
    }
    const isCloser = alike === best.alike && last - first < best.last - best.first
    if (alike > best.alike || isCloser) best = { alike, first, last }
  }
  return best.alike >= Math.max(1, stems.length * LEAST_ALIKE) ? best : undefined
}

/** Nobody hears a word cut off that has so much air around it. */
const AIR_MS = 150

/** From the first of some words to the last of others, where both are said in this order */
export function stretchSaid(words: SpokenWord[], { from, to }: Place): Stretch[] {
  const spoken = words.map(({ text }) => stemsOf(text)[0] ?? '')
  const opening = placesSaid(spoken, from.said ?? '', 0)
  const closing = opening && placesSaid(spoken, to.said ?? '', opening.first)
  if (!closing) return []
  const [first, last] = [words[opening.first]!, words[closing.last]!]
  const before = words[opening.first - 1]?.end ?? 0
  const behind = words[closing.last + 1]?.start ?? Infinity
  return [
    {
      startMs: Math.max(first.start - AIR_MS, Math.min(before, first.start)),
      endMs: Math.min(last.end + AIR_MS, Math.max(behind, last.end)),
    },
  ]
}
