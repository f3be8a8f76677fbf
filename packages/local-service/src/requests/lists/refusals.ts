import {
  type MarkedPassage,
  type MessageReading,
  messageReadingOf,
  type Present,
} from '@kavrix/request-reader'

import { readOnce } from '../kept.ts'
import { doOverlap, isPlace, type Range, rangeOf } from '../marked/passages.ts'
import { KNOWN_PART } from './known-times.ts'
import type { Part, PartList } from './parts.ts'

/** How surely a range of a text is to stay out, from 0 to 1 */
function refusalIn(range: Range, passages: MarkedPassage[] = []): number {
  const places = passages.filter((each) => isPlace(each) && doOverlap(range, rangeOf(each)))
  const sumOf = (isOut: boolean): number =>
    places.reduce((sum, { mark, likelihood, contrary, text }) => {
      const isSame = (mark === 'leftOut') === isOut
      return sum + (isSame ? likelihood : contrary) * text.length
    }, 0)
  const [shown, out] = [sumOf(false), sumOf(true)]
  return out > 0 ? out / (shown + out) : 0
}

const NOTHING: Present = { state: 'none' }
const LIKELY = 0.6
export const DOUBTFUL = 0.4
export const SURE = 0.75

/** How surely a text wants the parts that it names behind some words left out */
export const refusalBehind = (opening: string): ((text: string) => number) =>
  readOnce((text) =>
    refusalIn(
      { start: opening.length, end: opening.length + text.length },
      messageReadingOf(opening + text, NOTHING)?.passages,
    ),
  )
export const refusalAlone = refusalBehind('')

/** "Delete", "phone rings, cut": whether the words beside a part want it left out, wherever they stand. */
function isLeftOut(name: string): boolean {
  const refusals = [`${name}: ${KNOWN_PART}`, `${KNOWN_PART}: ${name}`].map(refusalAlone)
  return refusals.reduce((sum, each) => sum + each, 0) / refusals.length > LIKELY
}

const QUOTE = /^["“]([^"“”]*)["”]?$/

/** With those marked that stay out. What stands beside each of them alike is no name. */
export function withRefused(list: PartList): PartList {
  const names = new Set(list.parts.map(({ name }) => name))
  const isNamed = list.parts.length === 1 || names.size > 1
  return {
    ...list,
    parts: list.parts.map(({ name, ...part }) => {
      // What is said there is no order.
      if (name && !QUOTE.test(name) && isLeftOut(name)) return { ...part, isOut: true }
      return name && isNamed ? { ...part, name: name.replace(QUOTE, '$1') } : part
    }),
  }
}

const PLAIN = `the part from ${KNOWN_PART}`

/** How surely a list is to stay out: whoever reads "please cut: …" twice sees the difference. */
function refusalOf({ start, end }: PartList, text: string, passages: MarkedPassage[]): number {
  const again = messageReadingOf(text.slice(0, start) + PLAIN + text.slice(end), NOTHING)
  const other = refusalIn({ start, end: start + PLAIN.length }, again?.passages)
  return (refusalIn({ start, end }, passages) + other) / 2
}

/** Whether nobody can tell if lists are wanted or are to stay out. */
export function areDoubtful(
  lists: PartList[],
  text: string,
  { passages, acts, subjects }: MessageReading,
): boolean {
  const isTold = ({ isOut }: Part): boolean => isOut !== undefined
  if (lists.some(({ parts }) => parts.some(isTold) && !parts.every(isTold))) return true
  const refusals = lists
    .filter(({ parts }) => !parts.some(isTold))
    .map((list) => refusalOf(list, text, passages))
  const isCut =
    refusals.some((refusal) => refusal >= SURE) ||
    lists.some(({ parts }) => parts.some(({ isOut }) => isOut))
  // Of a video that is only edited, something goes: a part, if not the pauses.
  const isKnown = isCut || subjects.includes('tight') || subjects.includes('takes')
  const least = acts.includes('edit') && !isKnown ? 0 : DOUBTFUL
  return refusals.some((refusal) => refusal < SURE && refusal >= least)
}
