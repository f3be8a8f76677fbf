import type { ClipLength } from '../requests/index.ts'
import { type ClipSentence, partsShowing } from './clip-sentences.ts'
import { isAsWanted } from './known-stretches.ts'
import { atMost, LEAST_LEFT, shorterStoryOf } from './shorter-stories.ts'

const shownMsOf = (sentences: ClipSentence[], places: number[]): number =>
  partsShowing(sentences, places).reduce((sum, { startMs, endMs }) => sum + endMs - startMs, 0)

/**
 * Which sentences tell a story in the length that somebody wants, by their places: a few that are named to stay
 * are no clip, so as much of what was shown stays around them as there is time for.
 */
export function placesAround(
  sentences: ClipSentence[],
  named: number[],
  wanted: ClipLength,
): number[] {
  const namedMs = shownMsOf(sentences, named)
  if (namedMs > wanted.mostMs || namedMs >= wanted.bestMs * LEAST_LEFT) return named
  const all = sentences.flatMap(({ isShown }, at) => (isShown || named.includes(at) ? at : []))
  if (isAsWanted(shownMsOf(sentences, all), wanted)) return all
  const story = all.map((at) => ({ ...sentences[at]!, at, topical: [], isOfAsker: false }))
  const staying = story.filter(({ at }) => named.includes(at))
  const parts = shorterStoryOf(story, atMost(wanted), { staying })
  return parts?.flat().map(({ at }) => at) ?? named
}

/** The same sentences where they last no longer than somebody wants, and else as many as there is time for beside those that are named */
export function placesWithin(
  sentences: ClipSentence[],
  shown: number[],
  named: number[],
  wanted: ClipLength,
): number[] {
  if (shownMsOf(sentences, shown) <= wanted.mostMs) return shown
  // What somebody has cut out of a clip that is there comes back for no length.
  const isOfClip = sentences.some(({ isThere }) => isThere)
  const isKnown = ({ isThere, isBeyond }: ClipSentence): boolean => (isOfClip ? isThere : !isBeyond)
  const own = [...sentences.keys()].filter((at) => isKnown(sentences[at]!) || shown.includes(at))
  const story = own.map((at) => ({ ...sentences[at]!, at, topical: [], isOfAsker: false }))
  const staying = story.filter(({ at }) => named.includes(at))
  const parts = shorterStoryOf(story, atMost(wanted), { staying })
  return parts?.flat().map(({ at }) => at) ?? shown
}
