import { isLength, type MarkedPassage, type Reading } from '../../../requests/index.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { OTHERS } from '../named-clips/clips-grouped.ts'
import { placesNamed } from '../named-clips/named-clips.ts'

/** "As long as the first", "shorter, like the tile one" */
const ALIKE =
  /\b(?:(?:as (?:long|short) as|(?:the )?same length as) (?!it\b|they\b|before\b)([^.,!?;]+)|(?:about |just |exactly )?like ((?:the|those|these|clip|number|nr)\b[^.,!?;]*))/i

/** Clips of which the longest lasts more times as long as the shortest have no length together. */
const MOST_APART = 1.3

/** A length that is told by another clip: that one is only compared with, and stays as it is. */
export function withLengthOfOther(said: Reading, plan: PresentPlan): Reading {
  const { text, passages, looks } = said
  const [clause = '', ofLength, likened] = ALIKE.exec(text) ?? []
  const name = ofLength ?? likened ?? ''
  const isOfLength =
    /\b(?:long|short|length)\b/i.test(clause) || looks.length || passages.some(isLength)
  // "Those two" are the ones that came last.
  const spokenOf = plan.newest.length > 0 ? plan.newest : plan.spokenOf
  const places = name && isOfLength ? placesNamed(name, { ...plan, spokenOf }) : []
  const lengthsMs = places.map((at) => plan.lengthsMs[at] ?? plan.lengthMs)
  const [shortestMs, longestMs] = [Math.min(...lengthsMs), Math.max(...lengthsMs)]
  if (places.length === 0 || longestMs > MOST_APART * shortestMs) return said
  const start = text.indexOf(clause)
  const isCompared = (each: MarkedPassage): boolean =>
    each.start >= start && each.start < start + clause.length
  const left = passages.filter((each) => !isCompared(each))
  const seconds = Math.round((shortestMs + longestMs) / 2_000)
  const length = {
    mark: 'length',
    text: `${seconds} seconds`,
    start,
    likelihood: 1,
    contrary: 0,
  } as const
  // "The others shorter, like the coffin": these are all but the one that they are compared with.
  const measure = {
    ...length,
    mark: 'kept',
    text: name.trim(),
    start: start + clause.indexOf(name),
  } as const
  const compared = left.some(({ text: each }) => OTHERS.test(each)) ? [measure] : []
  const marked = [...left, ...compared]
  return { ...said, struck: [], passages: left.some(isLength) ? marked : [...marked, length] }
}
