import type { Stretch } from './film.ts'
import { type Speech, spokenSentencesOf } from './sentences.ts'
import { rangeOf } from './spoken-moments.ts'

/** A sentence of a clip, or said shortly before or after it, with the air around it */
export type ClipSentence = Stretch & {
  text: string
  isShown: boolean
  /** A story begins with it. */
  isOpening: boolean
}

/** So far away, nobody speaks of a clip any more. */
const NEAR_MS = 60_000

export function sentencesAround(speech: Speech, parts: Stretch[]): ClipSentence[] {
  const [startMs, endMs] = [parts[0]!.startMs - NEAR_MS, parts.at(-1)!.endMs + NEAR_MS]
  return spokenSentencesOf(speech.words)
    .filter((sentence) => sentence.endMs > startMs && sentence.startMs < endMs)
    .map((sentence) => {
      const middle = (sentence.startMs + sentence.endMs) / 2
      return {
        ...rangeOf([sentence], speech),
        text: sentence.text,
        isShown: parts.some((part) => middle >= part.startMs && middle < part.endMs),
        isOpening: sentence.opening > 0,
      }
    })
}

/** The parts that show these sentences, by their places */
export const partsShowing = (sentences: ClipSentence[], places: number[]): Stretch[] =>
  places.reduce<Stretch[]>((parts, at) => {
    const { startMs, endMs } = sentences[at]!
    const last = places.includes(at - 1) ? parts.pop() : undefined
    return [...parts, { startMs: last?.startMs ?? startMs, endMs }]
  }, [])
