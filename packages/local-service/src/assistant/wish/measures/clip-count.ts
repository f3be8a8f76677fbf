import {
  countNamed,
  countTogether,
  type Form,
  furtherNamed,
  type Step,
} from '../../../requests/index.ts'
import { othersCounted, speaksOfOne, speaksOfSeveral } from '../clips-spoken-of/number-words.ts'
import { isTelling, type Marked } from '../marked.ts'
import type { Spoken } from '../wish.ts'
import { countAfter } from './steps.ts'

/** "One more about bread, two about cake" */
export const furtherIn = (marked: Marked): number | undefined =>
  countTogether(marked('further').map(furtherNamed)) || undefined

/** What a message wants, as far as it tells how many clips there are to be. */
type Wanted = {
  /** How many there are. */
  present?: number
  isMade: boolean
  isMore: boolean
  isOthers: boolean
  form: Form
  spoken: Spoken
  step?: Step
  text: string
}

/** No plan has more clips than there are, unless a number or further ones are marked. */
export function countAfterwards(
  marked: Marked,
  { present, isMade, isMore, isOthers, form, spoken, step, text }: Wanted,
): number | undefined {
  if (form !== 'clips') return 1
  const count = present ?? 1
  // "Three, no, four" are four.
  const asked = marked('count')
    .flatMap((each) => countNamed(each, count) ?? [])
    .at(-1)
  // "1 and 3 are the same, swap one of them"
  const some = marked('some').reduce((sum, each) => sum + (countNamed(each) ?? 0), 0) || undefined
  const topics = marked('wanted').filter(isTelling).length
  // "And the cake, too" wants one, "the same again for the cake" as many.
  const isOfTopic = isMore && !asked && topics > 0 && !/\bsame\b/i.test(text)
  const further = furtherIn(marked) ?? (isOfTopic ? (some ?? topics) : undefined)
  // "3 other clips"
  if (isOthers && further) return further
  // "Two others now", where nobody has marked them
  const others = othersCounted(text)
  if (isMade && isMore) return further ?? asked ?? others ?? (speaksOfSeveral(text) ? count : 1)
  if (isMade && isOthers) {
    // "I wanted the moose and the helicopter" are two, however many there were.
    const unnamed = speaksOfOne(text) ? 1 : topics > 1 ? topics : count
    const replaced = spoken.isOfSome ? spoken.count : unnamed
    return asked ?? some ?? replaced
  }
  if (further) return present && present + further
  // "3 is too many"
  const fewer = step === 'less' && (asked ?? count) === count && countAfter(step, count)
  return fewer || asked || present
}
