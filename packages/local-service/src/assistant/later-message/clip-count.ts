import { countNamed, type Form, furtherNamed, type Step } from '../../requests/index.ts'
import type { Spoken } from '../wish.ts'
import type { Marked } from './marked.ts'
import { speaksOfOne, speaksOfSeveral } from './number-words.ts'
import { countAfter } from './steps.ts'

const sumOf = (numbers: number[]): number => numbers.reduce((sum, number) => sum + number, 0)

/** "One more about bread, two about cake" are three; "one more, so two in all" is one. */
export const furtherIn = (marked: Marked): number | undefined => {
  const further = marked('further').map(furtherNamed)
  return further.length === marked('wanted').length && further.length > 0
    ? sumOf(further)
    : further[0]
}

/** What a message wants, as far as it tells how many clips there are to be. */
type Wanted = {
  /** How many there are. */
  present?: number
  isMade: boolean
  isMore: boolean
  isOthers: boolean
  form: Form
  isOtherForm: boolean
  spoken: Spoken
  step?: Step
  /** "The same again for the peppers" */
  isSame: boolean
  /** "And a wide one", or "more of them" */
  text: string
}

/** No plan has more clips than there are, unless a number or further ones are marked. */
export function countAfterwards(marked: Marked, wanted: Wanted): number | undefined {
  const { present, isMade, isMore, isOthers, form, isOtherForm, spoken, step, isSame, text } =
    wanted
  if (form !== 'clips') return 1
  const count = present ?? 1
  // "Three, no, four" are four.
  const asked = marked('count')
    .flatMap((each) => countNamed(each, count) ?? [])
    .at(-1)
  // "1 and 3 are the same, swap one of them"
  const numbers = marked('some').flatMap((each) => countNamed(each) ?? [])
  const some = numbers.length > 0 ? sumOf(numbers) : undefined
  // "It would be nice to see the cake" wants one.
  const one = marked('wanted').length > 0 && !isOthers && !isSame ? 1 : undefined
  const further = furtherIn(marked) ?? (isMore && !asked ? (some ?? one) : undefined)
  if (isMade && isMore) return further ?? asked ?? (speaksOfSeveral(text) ? count : 1)
  if (isMade && isOthers)
    return (
      further ?? asked ?? some ?? (spoken.isOfSome ? spoken.count : speaksOfOne(text) ? 1 : count)
    )
  if (isOtherForm) return asked ?? further ?? some
  // One more than nobody has told how many
  if (further && !isMade && present === undefined) return asked
  // "And one about shaping, so two in all"
  if (further) return asked && asked > count ? asked : count + further
  // "4 funny ones and 1 with the candles"
  if (numbers.length > 1) return Math.max(count, sumOf(numbers))
  // "3 is too many"
  const fewer = step === 'less' && (asked ?? count) === count && countAfter(step, count)
  return fewer || asked || present
}
