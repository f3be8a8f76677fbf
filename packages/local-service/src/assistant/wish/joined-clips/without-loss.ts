import { messageLineOf } from '../../../requests/index.ts'
import { unchanged } from '../clips-wanted/plan-wanted.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import type { Wish } from '../wish.ts'

const OTHERS = /\b(?:singles?|own|new|separate\w*|another|more|clips|ones)\b/i

const putsTogether = ({ clips = [] }: Wish): boolean => clips.some(({ joins }) => joins)

/**
 * A plan that puts clips together stays as it is where nobody can tell what a message changes of it: read as if it were
 * for single ones, that would lose all of it.
 */
export function withoutLoss(plan: Wish, next: Wish, message: string, facts: Facts): Wish {
  const isLost = !plan.isDone && putsTogether(plan) && !putsTogether(next)
  if (!isLost || !next.goal || next.isDone || next.isArranged) return next
  const line = messageLineOf(message)
  const latest = changedWish(plan, line, facts).latest!
  const { acts, subjects, passages } = latest.said
  const isOfIt =
    !OTHERS.test(line) &&
    acts.every((act) => act === 'change') &&
    passages.every(({ mark }) => mark !== 'count')
  const undone = subjects.length === 0 ? [line] : undefined
  return isOfIt ? unchanged(plan, { ...latest, undone }) : next
}
