import { LONGEST_CLIP_MS } from '../requests/index.ts'
import type { Stretch } from './film.ts'
import { type Sentence, type Speech, spokenSentencesOf } from './sentences.ts'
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

const isIn = ({ startMs, endMs }: Stretch, shown: Stretch[]): boolean => {
  const middle = (startMs + endMs) / 2
  return shown.some((part) => middle >= part.startMs && middle < part.endMs)
}

/** From where to where the stories go of which these parts show some, by the places of their sentences */
function storiesAround(sentences: Sentence[], shown: Stretch[]) {
  const first = sentences.findIndex((each) => isIn(each, shown))
  const last = sentences.findLastIndex((each) => isIn(each, shown))
  const opening = sentences.findLastIndex((each, at) => each.opening > 0 && at <= first)
  const next = sentences.findIndex((each, at) => each.opening > 0 && at > last)
  return { first, last, from: Math.max(0, opening), to: next === -1 ? sentences.length : next }
}

/** All that is said in the stories of which these parts show some */
export function storySaidAround(speech: Speech, shown: Stretch[]): Sentence[] {
  const sentences = spokenSentencesOf(speech.words)
  const { first, from, to } = storiesAround(sentences, shown)
  return first === -1 ? [] : sentences.slice(from, to)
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
  const sentences = spokenSentencesOf(speech.words)
  const { first, last, from, to } = storiesAround(sentences, [...parts, ...planned])
  const startMs = sentences[first]?.startMs ?? 0
  const endMs = sentences[last]?.endMs ?? 0
  return sentences.flatMap((sentence, at): ClipSentence[] => {
    const isBeyond = at < from || at >= to
    const isNear =
      sentence.endMs > endMs - LONGEST_CLIP_MS && sentence.startMs < startMs + LONGEST_CLIP_MS
    const { text, opening } = sentence
    const isShown = isIn(sentence, planned)
    const own = { text, isShown, isThere: isIn(sentence, parts), isOpening: opening > 0, isBeyond }
    // Looking for the air around a sentence takes long among the words of hours.
    return isNear || !isBeyond ? [{ ...rangeOf([sentence], speech), ...own }] : []
  })
}

/** The parts that show these sentences, by their places */
export const partsShowing = (sentences: ClipSentence[], places: number[]): Stretch[] =>
  places.reduce<Stretch[]>((parts, at) => {
    const { startMs, endMs } = sentences[at]!
    const last = places.includes(at - 1) ? parts.pop() : undefined
    return [...parts, { startMs: last?.startMs ?? startMs, endMs }]
  }, [])
