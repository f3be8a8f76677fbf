import { LONGEST_CLIP_MS } from '../requests/index.ts'
import type { Stretch } from './film.ts'
import { type Speech, spokenSentencesOf } from './sentences.ts'
import { rangeOf } from './spoken-moments.ts'

/** A sentence of the story that a clip tells, with the air around it */
export type ClipSentence = Stretch & {
  text: string
  isShown: boolean
  /** The clip shows it now, whatever is planned. */
  isThere: boolean
  /** A story begins with it. */
  isOpening: boolean
  /** It belongs to another story, which the clip may still reach. */
  isBeyond?: boolean
}

/**
 * All that is said in the stories of which a clip tells some, or is to tell some, and around them as far as
 * a clip can reach.
 */
export function storySentencesOf(
  speech: Speech,
  parts: Stretch[],
  planned = parts,
): ClipSentence[] {
  const sentences = spokenSentencesOf(speech.words).map((sentence) => {
    const middle = (sentence.startMs + sentence.endMs) / 2
    const isIn = (shown: Stretch[]): boolean =>
      shown.some((part) => middle >= part.startMs && middle < part.endMs)
    const isOpening = sentence.opening > 0
    return { sentence, isShown: isIn(planned), isThere: isIn(parts), isOpening }
  })
  const first = sentences.findIndex(({ isShown, isThere }) => isShown || isThere)
  const last = sentences.findLastIndex(({ isShown, isThere }) => isShown || isThere)
  const opening = sentences.findLastIndex(({ isOpening }, at) => isOpening && at <= first)
  const next = sentences.findIndex(({ isOpening }, at) => isOpening && at > last)
  const startMs = sentences[first]?.sentence.startMs ?? 0
  const endMs = sentences[last]?.sentence.endMs ?? 0
  return sentences.flatMap(({ sentence, ...own }, at): ClipSentence[] => {
    const isBeyond = at < opening || (next !== -1 && at >= next)
    const isNear =
      sentence.endMs > endMs - LONGEST_CLIP_MS && sentence.startMs < startMs + LONGEST_CLIP_MS
    // Looking for the air around a sentence takes long among the words of hours.
    return isNear || !isBeyond
      ? [{ ...rangeOf([sentence], speech), text: sentence.text, ...own, isBeyond }]
      : []
  })
}

/** The parts that show these sentences, by their places */
export const partsShowing = (sentences: ClipSentence[], places: number[]): Stretch[] =>
  places.reduce<Stretch[]>((parts, at) => {
    const { startMs, endMs } = sentences[at]!
    const last = places.includes(at - 1) ? parts.pop() : undefined
    return [...parts, { startMs: last?.startMs ?? startMs, endMs }]
  }, [])
