import {
  isLength,
  lengthNamed,
  LONGEST_CLIP_MS,
  questionsIn,
  type Subject,
  withoutJoin,
} from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { planOfSet } from '../open-plan/several-orders.ts'
import { changesPlan, type Latest, wantsOthers, type Wish } from '../wish.ts'

/** So many times as long as somebody says, a clip is about as long. */
const ABOUT = 1.25

/** Whether a message wants clips in a length that they don't have */
export function wantsLength({ said }: Latest, lengthsMs: number[]): boolean {
  const length = lengthNamed(said.passages.filter(isLength), LONGEST_CLIP_MS)
  if (!length || length.leastMs >= LONGEST_CLIP_MS) return false
  return lengthsMs.some((ms) => ms > length.bestMs * ABOUT || ms < length.bestMs / ABOUT)
}

/** Whether what a message says beside its cuts orders anything: talk names nothing. */
export const isOrder = ({ said, acts }: Latest): boolean =>
  (said.looks.aspect ?? said.looks.level) !== undefined ||
  wantsOthers({ acts }) ||
  ((changesPlan(acts) || acts.includes('tool')) && said.passages.length > 0)

/** What an order beside the cuts comes to in the same plan; nothing where it changes no clip. */
function planBeside(there: Wish, next: Wish): Wish | undefined {
  if (next.isArranged) return planOfSet(there, next)
  return next.open === 'changed' && next.clips ? next : undefined
}

/** What a message asks beside its cuts is answered, too, and may be asked of all clips. */
export function latestOf(ofCuts: Latest, left?: Latest): Latest {
  if (!left || questionsIn(left).length === 0)
    return { ...ofCuts, said: { ...ofCuts.said, questions: undefined } }
  const questions = ofCuts.said.questions ?? left.said.questions ?? [left.said]
  const spoken = { ...ofCuts.spoken, places: [] }
  return { ...ofCuts, spoken, said: { ...ofCuts.said, questions } }
}

/** Done by hand, and by no plan */
export const isOfHand = (subject: Subject): boolean => !/^(?:cut|delete|back)$/.test(subject)

/** What a message orders beside its cuts, as a plan for the same clips, or else in its own words */
type Beside = { plan?: Wish; latest?: Latest; undone?: string[] }

export function besideCuts(
  there: Wish,
  orders: string[],
  next: Wish | undefined,
  facts: Facts,
): Beside {
  if (!next) return {}
  const { latest } = next
  const plan = planBeside(there, next)
  if (plan) return { plan, latest, undone: latest?.undone }
  // "Bigger captions": where that is done by hand, it is said how.
  const isTold = latest!.said.subjects.some(isOfHand)
  const isLeft = (order: string): boolean => isOrder(changedWish(there, order, facts).latest!)
  return { latest, undone: isTold ? undefined : orders.filter(isLeft).map(withoutJoin) }
}
