import { standingIn } from './clips-spoken-of/clip-standing.ts'
import type { Wish } from './wish.ts'

/** "Forget all that, please.", "Let's begin afresh:" */
const AGAIN =
  /^.*?\b(?:forget (?:about )?(?:all )?(?:that|this|it|everything)|(?:start|begin)\w*(?: all)? (?:again|over|afresh|anew|from scratch))\b[^.:!?]*(?:[.:!?]+\s*|$)/is

/**
 * Who starts again wants nothing of an open plan: what they say then is said as if there had never been one.
 * Nothing where no wish follows.
 */
export function startedAgain(plan: Wish, text: string): { there: Wish; text: string } | undefined {
  if (plan.isDone || !plan.goal || !AGAIN.test(text)) return undefined
  const left = text
    .replace(AGAIN, '')
    .split(/(?<=[.!?])\s+/)
    // Without that plan, every clip stays as it is.
    .filter((sentence) => standingIn(sentence)?.is !== 'left')
    .join(' ')
  if (!/\p{L}/u.test(left)) return undefined
  const { aspect, level, family, color, links } = plan
  const there = plan.before?.isDone
    ? plan.before
    : { request: '', aspect, level, family, color, links }
  return { there, text: left }
}
