import { readingOf } from '../../../requests/index.ts'
import { standingIn } from '../clips-spoken-of/clip-standing.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { NO_NEW } from '../message/giving-way.ts'
import { changesPlan, type Wish } from '../wish.ts'
import { newIn, touchedIn } from './open-plan.ts'

/** "Forget that", "begin afresh": whatever was said before goes, too. */
const CANCELLING =
  /(?<!n['’]?t |never )\b(?:forget (?:about )?(?:all )?(?:that|this|it|everything)|cancel|scrap|never ?mind|(?:start|begin)\w*(?: all)? (?:again|over|afresh|anew|from scratch))\b/i
/** "Leave it", but not "make it square, and leave it at that" */
const LEAVING = /\bleave (?:it|that|this|them)\b/i
const CLAUSES = /(?<=[.!?:;,–\n])\s+|\s+(?=(?:and|but|then|just)\b)/i

/** What there was before a plan: of what only that was to be, nothing is left but its look. */
function thereBefore({ baseProject, beside, before, ...plan }: Wish): Wish {
  const there = baseProject ? beside : before
  if (there?.isDone) return there
  const { aspect, level, family, color } = plan
  return { request: '', aspect, level, family, color, links: [] }
}

/** What a message, or a part of it, says of an open plan */
function heardOf(text: string, plan: Wish, facts: Facts) {
  const { acts, subjects, passages, looks } = readingOf(text, presentOf(plan, facts).present)
  const isOrder = changesPlan(acts) || (looks.aspect ?? looks.length) !== undefined
  const isOnlyNew = touchedIn(plan).length === 0 && plan.before?.isDone === true && newIn(plan) > 0
  const isNaming = passages.length > 0
  return {
    text,
    isRefusal: subjects.includes('stop') && !isOrder && !isNaming,
    isCancelling: !isNaming && (CANCELLING.test(text) || (isOnlyNew && NO_NEW.test(text))),
    isIdle: !isOrder && passages.every(({ mark }) => mark === 'unwanted'),
  }
}

/**
 * Whoever calls an open plan off wants nothing of it: what they say beside that, or next, is said as if there had
 * never been one. Nothing where a message doesn't.
 */
export function calledOff(
  plan: Wish,
  text: string,
  facts: Facts,
): { there: Wish; left: string } | undefined {
  if (plan.isDone || !plan.goal) return undefined
  const there = { ...thereBefore(plan), off: plan }
  if (heardOf(text, plan, facts).isRefusal) return { there, left: '' }
  const clauses = text.split(CLAUSES).map((clause) => heardOf(clause, plan, facts))
  const at = clauses.findLastIndex(
    ({ text: clause, isRefusal, isCancelling }, place) =>
      isCancelling ||
      (isRefusal && LEAVING.test(clause) && clauses.slice(0, place).every(({ isIdle }) => isIdle)),
  )
  if (at < 0) return undefined
  const left = clauses
    .slice(at + 1)
    .map((clause) => clause.text)
    .join(' ')
    .split(/(?<=[.!?])\s+/)
    // Without that plan, every clip stays as it is.
    .filter((sentence) => standingIn(sentence)?.is !== 'left')
    .join(' ')
  return { there, left: /\p{L}/u.test(left) ? left : '' }
}
