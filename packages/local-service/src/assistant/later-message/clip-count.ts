import { countNamed, type Form, furtherNamed, type Step } from '../../requests/index.ts'
import type { Marked } from './marked.ts'
import type { Spoken } from './spoken-results.ts'
import { countAfter } from './steps.ts'

const sumOf = (numbers: number[]): number => numbers.reduce((sum, number) => sum + number, 0)

/** "One more about bread, two about cake" are three; "one more, so two in all" is one. */
export const furtherIn = (marked: Marked): number | undefined => {
  const further = marked('further').map(furtherNamed)
  return further.length === marked('wanted').length && further.length > 0
    ? sumOf(further)
    : further[0]
}

const ONE_OF_THEM =
  /\b(?:replace|swap|change|exchange|redo|delete|remove|lose|drop) (?:out )?(?:one|either)\b|\b(?:one|either) of (?:them|those|these|the two)\b|\band\b[^.!?]*\b(?:are|look|tell) (?:\w+ )?(?:the same|identical|alike)\b/i
/** "2 and 5 are the same" wants another for one */
export const isOneOfThem = (text: string): boolean => ONE_OF_THEM.test(text)

/** What a message wants, as far as it tells how many clips there are to be. */
export type Wanted = {
  present?: number
  isMore: boolean
  isOthers: boolean
  form: Form
  isOtherForm: boolean
  spoken: Spoken
  step?: Step
}

/** No plan has more clips than there are, unless a number or further ones are marked. */
export function countAfterwards(marked: Marked, text: string, wanted: Wanted): number | undefined {
  const { present, isMore, isOthers, form, isOtherForm, spoken, step } = wanted
  const count = present ?? 1
  // "Three, no, four" are four.
  const counted = marked('count').flatMap((each) => countNamed(each, count) ?? [])
  const [asked, further] = [counted.at(-1), furtherIn(marked)]
  if (form !== 'clips') return 1
  // "1 and 3 are the same, swap one of them"
  const numbers = marked('some').flatMap((each) => countNamed(each) ?? [])
  const [some] = isOneOfThem(text) ? [1] : numbers
  const told = some ?? further ?? asked
  // "It would be nice to see the cake" wants one.
  if (isMore) return told ?? (marked('wanted').length > 0 && !isOthers ? 1 : count)
  if (isOthers) return told ?? (spoken.isOfSome ? spoken.count : count)
  if (isOtherForm) return asked ?? further
  // "And one about shaping, so two in all"
  if (further) return asked === count + further ? asked : (asked ?? count) + further
  // "4 funny ones and 1 with the candles"
  if (numbers.length > 1) return Math.max(count, sumOf(numbers))
  // "3 is too many"
  const fewer = step === 'less' && (asked ?? count) === count && countAfter(step, count)
  return fewer || asked || present
}
