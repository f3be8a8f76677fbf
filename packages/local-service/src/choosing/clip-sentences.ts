import { LONGEST_CLIP_MS } from '../requests/index.ts'
import type { Stretch } from './film.ts'
import { type Speech, spokenSentencesOf } from './sentences.ts'
import { rangeOf } from './spoken-moments.ts'
import { isIn, storiesAround } from './stories-around.ts'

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
