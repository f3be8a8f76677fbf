import type { ClipSet } from '@kavrix/service-records'

import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import type { Latest, Wish } from '../wish.ts'
import { partsSaidIn } from './named/parts-said.ts'

/** The clips that the last change took out, where it did nothing else */
export function takenOutLast({ made = [], sets = [] }: Wish): ClipSet {
  const before = sets.at(-1) ?? []
  return made.every((id) => before.includes(id)) ? before.filter((id) => !made.includes(id)) : []
}

const THOSE = /\b(?:it|that|this|them|those|these|him|her|both)\b/i
const SEVERAL = /\b(?:them|those|these|both|all)\b/i

/** "Please bring them back", right after some were taken out: nothing else that it names may be meant. */
export function pointsAtGone(there: Wish, text: string): ClipSet {
  const gone = takenOutLast(there)
  return THOSE.test(text) && (gone.length === 1 || SEVERAL.test(text)) ? gone : []
}

const CORRECTING = /\b(?:no|nope|nah|not|sorry|wait|actually|after all)\b/i
const KEEPING =
  /\b(?:keep|leave) (?:it|that|this|them|those|these|him|her)\b(?: ones?\b)?( in\b)?(?! \w*(?:out|alone|as|like)\b)/i

/** "No, keep it", "leave her in", said right after a clip went: it comes back. */
export function isKeepingGone(text: string): boolean {
  const [keeping, isIn] = KEEPING.exec(text) ?? []
  return keeping !== undefined && (isIn !== undefined || CORRECTING.test(text))
}

/** "The first two square, the upright ones can go": where clips would only go, what was ordered of others is lost. */
export function losesShape(there: Wish, { said }: Latest, facts: Facts): boolean {
  const parts = partsSaidIn(said, said.passages, presentOf(there, facts))
  return (
    parts.some(({ read }) => read.subjects.includes('delete')) &&
    parts.some(({ read }) => read.looks.aspect && !read.subjects.includes('delete'))
  )
}
