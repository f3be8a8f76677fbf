import type { Present } from '@kavrix/request-reader'

import { doOverlap, type Range } from '../marked/passages.ts'
import { KNOWN_PART } from './known-times.ts'
import type { Part, PartList } from './parts.ts'
import { DOUBTFUL, refusalAlone, refusalBehind, SURE } from './refusals.ts'

/** Between what is told of one part and of the next */
const PARTING = / ⏎ |\n|[,;.!?] |(?= (?:and|but|then) )/g
const REST = /\bthe (?:rest|others?|remainder)\b/i
const OF_OTHERS = /\b(?:rest|others?|remaining|remainder|everything)\b/i
const isHeading = (clause: string): boolean => /:[\s⏎]*$/.test(clause)

/** Each with the parts that it tells something of: "keep 1:04-1:24", "3:10-3:40 was boring, cut it" */
function clausesIn(text: string, parts: Part[]): Range[] {
  const borders = [...text.matchAll(PARTING)]
    .map(({ 0: sign, index }) => index + sign.length)
    .filter((at) => !parts.some(({ start, end }) => start < at && end > at))
  const clauses: Range[] = []
  let start = 0
  for (const end of [...borders, text.length]) {
    const clause = { start, end }
    const before = clauses.at(-1)
    const hasPart = parts.some((part) => doOverlap(part, clause))
    if (hasPart) clauses.push(clause)
    else if (before && !isHeading(text.slice(start, end))) {
      // "Keep everything else" tells nothing of them.
      if (!OF_OTHERS.test(text.slice(start, end))) before.end = end
    } else continue
    start = end
  }
  return clauses
}

const UNLIKELY = 0.2
/** What remains wanted behind this is wanted by its own words. */
const refusalBesideOthers = refusalBehind('leave out 5:00 to 6:00, ')

const BESIDE = /^(?:[^\p{L}\d]|(?:and|then) )+|[^\p{L}\d]+$/giu

/** What is said in a part is no order. */
const QUOTED = /["“][^"”]*["”]/g

/** "Selects from Tuesday: ⏎" speaks of all parts below. */
const HEADING = /^.*:\s*⏎/
const IN_OWN_LINE = /⏎\s*$/

/** A clause with its parts as one, in two orders: "10:00 to 12:00, cut it", "cut it: 10:00 to 12:00" */
type Told = { asSaid: string; named: string }

function toldOf(before: string, behind: string): Told | undefined {
  const name = [before, behind]
    .map((words) => words.replaceAll(QUOTED, '').replaceAll(BESIDE, ''))
    .join(' ')
  return name === ' '
    ? undefined
    : {
        asSaid: `${before}${KNOWN_PART}${behind}`.replaceAll(BESIDE, ''),
        named: `${name}: ${KNOWN_PART}`,
      }
}

function isRefused({ asSaid, named }: Told): boolean {
  const refusal = refusalAlone(named)
  if (refusal <= UNLIKELY) return false
  const other = refusalAlone(asSaid)
  return other > SURE || (other > UNLIKELY && refusal > SURE)
}

/** A mere name is neither refused nor insisted on. */
const isInsisted = ({ asSaid, named }: Told): boolean =>
  [asSaid, named].some((text) => refusalBesideOthers(text) < DOUBTFUL)

const ALL_BUT =
  /\b(?:everything|anything|all)(?: else)? (?:except|but|save|apart from|other than|outside|besides)(?: for| of)?(?: the (?:bit|part|stretch))?(?: from| between)? $/i

/** "Delete everything except 1:04-1:24": what becomes of all else becomes of no part that is named. */
function withException(list: PartList, text: string): PartList | undefined {
  const all = ALL_BUT.exec(text.slice(0, list.start))
  if (!all) return undefined
  const others = text.slice(0, all.index) + KNOWN_PART + text.slice(list.end)
  const isOut = refusalAlone(others) < DOUBTFUL
  return { ...list, parts: list.parts.map((part) => ({ ...part, isOut })) }
}

/** What a clause says of its parts, and whether it speaks of no others */
function wordsOf(
  clause: Range,
  isLast: boolean,
  parts: Part[],
  text: string,
): { clause?: Told; isAlone: boolean } {
  const own = parts.filter((part) => doOverlap(part, clause))
  const [before, behind] = [own[0]!.start, own.at(-1)!.end]
  const words = text.slice(clause.start, before).replace(HEADING, '')
  // "Cut … and … into clips": what stands behind the last part may speak of all.
  const isOfAll = isLast && !IN_OWN_LINE.test(text.slice(0, clause.start))
  const isAlone = !isOfAll || words.replaceAll(BESIDE, '') !== ''
  return { clause: toldOf(words, text.slice(behind, clause.end)), isAlone }
}

/** "Keep 1:04-1:24, lose 3:10-3:40, keep 5:00-5:30": where clauses differ, each tells what becomes of its own parts. */
export function withOwnOrders(
  lists: PartList[],
  text: string,
  { state, form }: Present,
): PartList[] {
  const [list, ...others] = lists
  const exception = list && others.length === 0 && state !== 'made' && withException(list, text)
  if (exception) return [exception]
  const parts = lists.flatMap((list) => list.parts)
  const clauses = clausesIn(text, parts)
  // Whoever reads of a whole video, or of the rest of it, expects that "keep 1:04-1:24" takes something out.
  const isOfWhole = (state === 'plan' && form === 'edit') || REST.test(text)
  if (clauses.length < (isOfWhole ? 1 : 2)) return lists
  const told = clauses.map((clause) => wordsOf(clause, clause === clauses.at(-1), parts, text))
  const refused = told.map(({ clause }) => clause !== undefined && isRefused(clause))
  if (!isOfWhole && !refused.includes(true)) return lists
  const orders = told.map(({ clause, isAlone }, at) => {
    if (refused[at]) return true
    return clause && isAlone && isInsisted(clause) ? false : undefined
  })
  if (!orders.includes(false)) return lists
  const withOrder = (part: Part): Part => {
    const own = clauses.findIndex((clause) => doOverlap(part, clause))
    const isOut = orders.slice(0, own + 1).findLast((order) => order !== undefined)
    // "Keep" is no name.
    return { ...part, name: undefined, isOut }
  }
  return lists.map((list) => ({ ...list, parts: list.parts.map(withOrder) }))
}
