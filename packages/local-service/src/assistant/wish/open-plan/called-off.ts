import { type Reading, readingOf } from '../../../requests/index.ts'
import { standingIn } from '../clips-spoken-of/clip-standing.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { clipsNamedOf } from '../clips-wanted/named/clips-named.ts'
import type { Facts } from '../facts.ts'
import { NO_NEW } from '../message/giving-way.ts'
import { placesMentioned } from '../named-clips/clips-mentioned.ts'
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

/** How a message, or a part of it, may call an open plan off; most say nothing of the kind, and need not be read for that */
function waysOff(plan: Wish, facts: Facts) {
  const isOnlyNew = touchedIn(plan).length === 0 && plan.before?.isDone === true && newIn(plan) > 0
  const { clips } = clipsNamedOf(plan, facts)
  const read = (text: string): Reading => readingOf(text, presentOf(plan, facts).present)
  const isOrder = ({ acts, looks }: Reading): boolean =>
    changesPlan(acts) || (looks.aspect ?? looks.length) !== undefined
  return {
    isRefusal: (text: string): boolean => {
      const reading = read(text)
      const { subjects, passages } = reading
      return subjects.includes('stop') && !isOrder(reading) && passages.length === 0
    },
    isCancelling: (text: string): boolean =>
      (CANCELLING.test(text) || (isOnlyNew && NO_NEW.test(text))) &&
      read(text).passages.length === 0,
    isIdle: (text: string): boolean => {
      const reading = read(text)
      // "The goat is so sweet, leave it" is said of that clip.
      if (placesMentioned(text, clips)?.length) return false
      return !isOrder(reading) && reading.passages.every(({ mark }) => mark === 'unwanted')
    },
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
  const { isRefusal, isCancelling, isIdle } = waysOff(plan, facts)
  if (isRefusal(text)) return { there, left: '' }
  const clauses = text.split(CLAUSES)
  const at = clauses.findLastIndex(
    (clause, place) =>
      isCancelling(clause) ||
      (LEAVING.test(clause) && isRefusal(clause) && clauses.slice(0, place).every(isIdle)),
  )
  if (at < 0) return undefined
  const left = clauses
    .slice(at + 1)
    .join(' ')
    .split(/(?<=[.!?])\s+/)
    // Without that plan, every clip stays as it is.
    .filter((sentence) => standingIn(sentence)?.is !== 'left')
    .join(' ')
  return { there, left: /\p{L}/u.test(left) ? left : '' }
}
