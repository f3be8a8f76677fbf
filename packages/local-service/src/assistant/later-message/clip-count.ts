import { countNamed, type Form, furtherNamed, type Step } from '../../requests/index.ts'
import type { Marked } from './marked.ts'
import { countAfter } from './steps.ts'

const sumOf = (numbers: number[]): number => numbers.reduce((sum, number) => sum + number, 0)

/** "One about bread and two about cake" are three, and "three, no, four" are four. */
function countIn(marked: Marked, present: number): number | undefined {
  const counts = marked('count').flatMap((text) => countNamed(text, present) ?? [])
  const isOfEach = counts.length > 1 && marked('wanted').length === counts.length
  const isOfSingle = counts.length > 1 && counts.every((count) => count === 1)
  return isOfEach || isOfSingle ? sumOf(counts) : counts.at(-1)
}

const NUMBER = 'one|two|three|four|five|six|[1-9]'
/** "No wait, just one", "boss says one is enough" */
const ENOUGH = new RegExp(
  String.raw`\b(?:just|only) (?<just>${NUMBER})(?=\s*(?:$|[.,!?]|clips?\b|please|pls))|\b(?<enough>${NUMBER}) (?:is|are|will be|would be|'s) (?:enough|plenty)\b`,
  'i',
)

function enoughIn(text: string, present: number): number | undefined {
  const { just, enough } = ENOUGH.exec(text)?.groups ?? {}
  const number = countNamed(just ?? enough ?? '')
  return number !== undefined && number < present ? number : undefined
}

export const furtherIn = (marked: Marked): number | undefined => {
  const further = marked('further').map(furtherNamed)
  return further.length > 0 ? sumOf(further) : undefined
}

/** What a message wants, as far as it tells how many clips there are to be. */
export type Wanted = {
  isMore: boolean
  isOthers: boolean
  form: Form
  isOtherForm: boolean
  /** How many of those that there are it names, and how many it keeps. */
  named: number
  kept: number
  step?: Step
}

/** No plan has more clips than there are, unless a number or further ones are marked. */
export function countAfterwards(
  marked: Marked,
  text: string,
  present: number | undefined,
  { isMore, isOthers, form, isOtherForm, named, kept, step }: Wanted,
): number | undefined {
  const count = present ?? 1
  const [counted, further] = [countIn(marked, count) ?? enoughIn(text, count), furtherIn(marked)]
  if (form !== 'clips') return 1
  // "It would be nice to see the cake" wants one.
  if (isMore) return further ?? counted ?? (marked('wanted').length > 0 && !isOthers ? 1 : count)
  if (isOthers) return counted ?? (named || (kept > 0 ? Math.max(1, count - kept) : count))
  if (isOtherForm) return counted ?? further
  // "2 about the soup and one about knives" are three.
  if (further) return (counted ?? count) + further
  // "3 is too many"
  const fewer = step === 'less' && (counted ?? count) === count && countAfter(step, count)
  return fewer || counted || kept || present
}
