import { isDeepStrictEqual } from 'node:util'

import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { placesTelling } from '../named-clips/clips-about.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Wish } from '../wish.ts'
import { joinedPlans } from './joined-plans.ts'
import { asChange, newIn, planWithout, touchedIn } from './open-plan.ts'
import { planOfSet } from './several-orders.ts'
import { clausesIn } from './spared-clips.ts'

/** "The boy still starts too early", "you haven't cut hers", but not "I still need the wide one", nor "the roof is still there" */
const MISSED =
  /(?<!\bi )\bstill\b(?! (?:(?:need|want|like|love)\w*|there|in)\b)|\byou (?:(?:have|did)(?:n['’]?t| not)|left|forgot|missed)\b/i

/** The orders of the last message that a text speaks of, or all where it names nothing */
function ordersMissed(last: string, text: string, there: Wish, facts: Facts): string {
  const clips = presentOf(there, facts)
  const said = tellingIn(text)
  const own = clausesIn(last).filter((clause) =>
    tellingIn(clause).some((stem) => said.includes(stem)),
  )
  return own.length > 0 || placesTelling(text, clips).length > 0 ? own.join(' ') : last
}

/** Whoever says that a plan lacks what they have ordered gets that order as if it had been sent alone, beside all else that is planned. */
export function withMissedDone(
  plan: Wish,
  text: string,
  facts: Facts,
  wishAfter: (there: Wish, order: string) => Wish,
): Wish | undefined {
  const { before: there, isDone, clips, talk } = plan
  const last = talk?.texts.at(-1)
  if (isDone || !clips || !there?.results || !last || !MISSED.test(text)) return undefined
  const order = ordersMissed(last, text, there, facts)
  if (!order) return undefined
  const next = wishAfter({ ...there, latest: undefined }, order)
  const own = next.isArranged ? planOfSet(there, next) : next
  if (!own.clips || own.open !== 'changed' || own.latest?.isOfUnknown) return undefined
  // What the plan brings already is what the order wants.
  const further = planWithout(own, [], Math.max(0, newIn(own) - newIn(plan)))
  const whole = joinedPlans(planWithout(plan, touchedIn(own), newIn(plan)), further, facts)
  if (isDeepStrictEqual(whole.clips, clips)) return undefined
  return { ...whole, latest: { ...asChange(own.latest!), isOfPlanned: true } }
}
