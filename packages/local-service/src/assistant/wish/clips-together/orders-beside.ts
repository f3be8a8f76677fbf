import { countNamed, firstOrderOf, readingOf } from '../../../requests/index.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { changesPlan, type Wish } from '../wish.ts'
import { wantsOwnClip } from './stories-ordered.ts'

const FORGOTTEN = /\b(?:forgot|forgotten|missed|missing|left out)\b/i
/** "Not the august one": another one comes for it, which is told next. */
const REFUSED = /^\W*(?:(?:no+|nope|but)\W+)*not (?=the|that|this)/i

/** "Second: the boy" */
const NUMBERED =
  /^\W*(?:(?:the|clip|number) )?(?:first|second|third|fourth|fifth|last|\d)(?: one| clip)?:\s*/i

/** "Three clips, upright: the fish, the letter, and a teaser" counts the teaser, too. */
const COUNTED = /\b(\w+) (clips|videos|shorts|reels|pieces)\b(?=[^.:;!?]*:)/i
function withoutCount(text: string): string {
  const [, number = '', things = ''] = COUNTED.exec(text) ?? []
  if (!countNamed(number)) return text
  const left = text.replace(COUNTED, things)
  return firstOrderOf(left).about.length === 1 ? text.replace(COUNTED, 'one clip') : left
}

/** What else a message orders: first clips each by themselves, and what becomes of others as one text */
export function besideIn(orders: string[], earlier: Wish, facts: Facts): string[] {
  const told = orders.map((order) => withoutCount(order.replace(NUMBERED, '')))
  if (!earlier.goal)
    return told.filter((order) => {
      const { about, count } = firstOrderOf(order)
      return about.length > 0 || count !== undefined || wantsOwnClip(order)
    })
  const { present } = presentOf(earlier, facts)
  const all = told
    .map((order) => (earlier.isDone ? order : order.replace(REFUSED, 'drop ')))
    .filter((order) => {
      const { acts } = readingOf(order, present)
      return !FORGOTTEN.test(order) && (changesPlan(acts) || acts.includes('tool'))
    })
  return all.length > 0 ? [all.join(', and ')] : []
}
