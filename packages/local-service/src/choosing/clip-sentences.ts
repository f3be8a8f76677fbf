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
}

/**
 * All that is said in the stories of which a clip tells some, or is to tell some: what others tell is none
 * of its own.
 */
export function storySentencesOf(
  speech: Speech,
  parts: Stretch[],
  planned = parts,
): ClipSentence[] {
  const sentences = spokenSentencesOf(speech.words).map((sentence): ClipSentence => {
    const middle = (sentence.startMs + sentence.endMs) / 2
    const isIn = (shown: Stretch[]): boolean =>
      shown.some((part) => middle >= part.startMs && middle < part.endMs)
    return {
      ...rangeOf([sentence], speech),
      text: sentence.text,
      isShown: isIn(planned),
      isThere: isIn(parts),
      isOpening: sentence.opening > 0,
    }
  })
  const first = sentences.findIndex(({ isShown, isThere }) => isShown || isThere)
  const last = sentences.findLastIndex(({ isShown, isThere }) => isShown || isThere)
  const opening = sentences.findLastIndex(({ isOpening }, at) => isOpening && at <= first)
  const next = sentences.findIndex(({ isOpening }, at) => isOpening && at > last)
  return sentences.slice(Math.max(0, opening), next === -1 ? undefined : next)
}

/** The parts that show these sentences, by their places */
export const partsShowing = (sentences: ClipSentence[], places: number[]): Stretch[] =>
  places.reduce<Stretch[]>((parts, at) => {
    const { startMs, endMs } = sentences[at]!
    const last = places.includes(at - 1) ? parts.pop() : undefined
    return [...parts, { startMs: last?.startMs ?? startMs, endMs }]
  }, [])
