import { isLength, type MarkedPassage, type Reading } from '../../requests/index.ts'
import { placesNamed } from '../named-clips.ts'
import type { PresentPlan } from './present.ts'

/** "As long as the first", "shorter, like the tile one" */
const ALIKE =
  /\b(?:as (?:long|short) as|(?:the )?same length as|(?:about |just |exactly )?like) ((?:the|clip|number|nr) [^.,!?;]+)/i

/** A length that is told by another clip: that one is only compared with, and stays as it is. */
export function withLengthOfOther(said: Reading, plan: PresentPlan): Reading {
  const { text, passages, looks } = said
  const [clause = '', name = ''] = ALIKE.exec(text) ?? []
  const isOfLength =
    /\b(?:long|short|length)\b/i.test(clause) || looks.length || passages.some(isLength)
  const [place, ...others] = name && isOfLength ? placesNamed(name, plan) : []
  if (place === undefined || others.length > 0) return said
  const start = text.indexOf(clause)
  const isCompared = (each: MarkedPassage): boolean =>
    each.start >= start && each.start < start + clause.length
  const left = passages.filter((each) => !isCompared(each))
  const seconds = Math.round((plan.lengthsMs[place] ?? plan.lengthMs) / 1_000)
  const length = {
    mark: 'length',
    text: `${seconds} seconds`,
    start,
    likelihood: 1,
    contrary: 0,
  } as const
  return { ...said, struck: [], passages: left.some(isLength) ? left : [...left, length] }
}
