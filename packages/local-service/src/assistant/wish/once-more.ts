import { tellingStemsIn } from '../../english/words.ts'
import type { Facts } from './facts.ts'
import { changedWish } from './message/changed-wish.ts'
import type { Wish } from './wish.ts'

/** As the button says it on the card of a run that has failed */
const SAME = 'Prepare the same brief again'

/** What people say of a run itself, and of nothing that it is to make */
const OF_RUNS = new Set(
  tellingStemsIn(`try retry redo rerun restart repeat run start go begin work give take do once time
    one another shot attempt now same thing please ok okay yes sure well hm hmm oh hello hey sorry
    fail failed error wrong crash break broke happen say couldn't didn't doesn't`),
)

const isOfRun = (text: string): boolean => tellingStemsIn(text).every((stem) => OF_RUNS.has(stem))

/** A plan whose run has stopped, once somebody wants that again, or asks what has happened: it is shown as it was. */
export function sameAgain(plan: Wish, text: string, facts: Facts): Wish | undefined {
  if (!plan.stopped) return undefined
  const isAgain = isOfRun(text) || changedWish(plan, text, facts).latest?.said.isAgain
  return isAgain
    ? { ...plan, latest: { ...changedWish(plan, SAME, facts).latest!, isChange: false } }
    : undefined
}
