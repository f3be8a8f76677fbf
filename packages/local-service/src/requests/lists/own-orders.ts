import { messageReadingOf } from '@kavrix/request-reader'

import { doOverlap, KNOWN_PART, type Range } from './known-times.ts'
import type { Part, PartList } from './parts.ts'
import { DOUBTFUL, NOTHING, refusalIn, SURE } from './refusals.ts'

/** Between what is told of one part and of the next */
const PARTING = / ⏎ |\n|[,;.!?] |(?= (?:and|but|then) )/g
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

const OTHERS_OUT = 'leave out 5:00 to 6:00, '

function refusalOf(text: string, start = 0): number {
  return refusalIn({ start, end: text.length }, messageReadingOf(text, NOTHING)?.passages)
}

const BESIDE = /^(?:[^\p{L}\d]|(?:and|then) )+|[^\p{L}\d]+$/giu

/** "Selects from Tuesday: ⏎" speaks of all parts below. */
const HEADING = /^.*:\s*⏎/
const IN_OWN_LINE = /⏎\s*$/

/** Whether the words beside a part want it left out, or shown whatever becomes of others; a mere name wants neither. */
function orderIn(before: string, behind: string): boolean | undefined {
  const name = [before, behind].map((words) => words.replaceAll(BESIDE, '')).join(' ')
  if (name === ' ') return undefined
  const told = [`${before}${KNOWN_PART}${behind}`.replaceAll(BESIDE, ''), `${name}: ${KNOWN_PART}`]
  if (told.some((text) => refusalOf(text) > SURE)) return true
  const isInsisted = (text: string): boolean =>
    refusalOf(OTHERS_OUT + text, OTHERS_OUT.length) < DOUBTFUL
  return told.some(isInsisted) ? false : undefined
}

/** "Keep 1:04-1:24, lose 3:10-3:40, keep 5:00-5:30": where clauses differ, each tells what becomes of its own parts. */
export function withOwnOrders(lists: PartList[], text: string): PartList[] {
  const parts = lists.flatMap((list) => list.parts)
  const clauses = parts.length > 1 ? clausesIn(text, parts) : []
  if (clauses.length < 2) return lists
  const orders = clauses.map((clause) => {
    const own = parts.filter((part) => doOverlap(part, clause))
    const [before, behind] = [own[0]!.start, own.at(-1)!.end]
    const words = text.slice(clause.start, before).replace(HEADING, '')
    const order = orderIn(words, text.slice(behind, clause.end))
    // "Cut … and … into clips": what stands behind the last part may speak of all.
    const isOfAll = clause === clauses.at(-1) && !IN_OWN_LINE.test(text.slice(0, clause.start))
    return order === false && isOfAll && words.replaceAll(BESIDE, '') === '' ? undefined : order
  })
  if (!orders.includes(true) || !orders.includes(false)) return lists
  const withOrder = (part: Part): Part => {
    const own = clauses.findIndex((clause) => doOverlap(part, clause))
    const isOut = orders.slice(0, own + 1).findLast((order) => order !== undefined)
    // "Keep" is no name.
    return { ...part, name: undefined, isOut }
  }
  return lists.map((list) => ({ ...list, parts: list.parts.map(withOrder) }))
}
