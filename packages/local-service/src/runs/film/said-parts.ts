import type { Stretch } from '../../choosing/index.ts'
import { stemOf, wordsIn } from '../../english/words.ts'
import type { SpokenWord } from '../../media/speech.ts'
import { inDigits, type Span, stretchOfPlace } from '../../requests/index.ts'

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

/** From the first of some words to the last of others, or to a time, where all of that is there in this order */
export function stretchSaid(
  words: SpokenWord[],
  { from, to }: Span,
  durationMs = Number.MAX_SAFE_INTEGER,
): Stretch[] {
  const spoken = words.map(({ text }) => stemsOf(text)[0] ?? '')
  const { startMs, endMs } = stretchOfPlace({ from, to }, durationMs)
  const opening = from.said
    ? placesSaid(spoken, from.said, 0)
    : { first: words.findIndex(({ start }) => start >= startMs), last: -1 }
  if (!opening || opening.first < 0) return []
  const closing = to.said
    ? placesSaid(spoken, to.said, opening.first)
    : { first: -1, last: words.findLastIndex(({ end }) => end <= endMs) }
  if (!closing) return []
  const first = from.isBeside ? opening.last + 1 : opening.first
  const last = to.isBeside ? closing.first - 1 : closing.last
  if (first > last) return []
  const before = words[first - 1]?.end ?? 0
  const behind = words[last + 1]?.start ?? Infinity
  const [opened, closed] = [words[first]!, words[last]!]
  return [
    {
      startMs: from.said
        ? Math.max(opened.start - AIR_MS, Math.min(before, opened.start))
        : Math.max(before, startMs),
      endMs: to.said
        ? Math.min(closed.end + AIR_MS, Math.max(behind, closed.end))
        : Math.min(behind, endMs),
    },
  ]
}
