import {
  type Aspect,
  type ForeseenResult,
  MOST_OUTPUTS,
  resultKeyOf,
} from '../../../foundation/api/index.ts'
import { newMomentsOf, type Plan, withNewMoments } from './plan-in-step.ts'

/** What comes in for a moment that is out takes its shape, and a further one that which all others share. */
function shapeOfNext(plan: Plan, original: Plan): Aspect {
  const planned = new Set(newMomentsOf(plan).map(resultKeyOf))
  const proposed = newMomentsOf(original)
  const out = proposed.filter((each) => !planned.has(resultKeyOf(each)))
  const cameIn = planned.size - (proposed.length - out.length)
  const shapes = new Set(proposed.map(({ aspect }) => aspect))
  const [shared] = shapes.size === 1 ? shapes : []
  return out[cameIn]?.aspect ?? shared ?? plan.format.aspect
}

/** A plan whose new clips no longer show a moment, or show it as well. Nothing where it would be too much. */
export function withMomentToggled<Planned extends Plan>(
  plan: Planned,
  moment: ForeseenResult,
  original: Plan = plan,
): Planned | undefined {
  const { outputs, others = [] } = plan
  const key = resultKeyOf(moment)
  const isOther = (each: ForeseenResult): boolean => resultKeyOf(each) !== key
  const planned = newMomentsOf(plan)
  const left = planned.filter(isOther)
  if (left.length < planned.length)
    return { ...withNewMoments(plan, left, original), others: [...others, moment] }
  if (outputs >= MOST_OUTPUTS) return undefined

  // What was proposed comes back to its place.
  const proposed = newMomentsOf(original).map(resultKeyOf)
  const placeOf = (each: ForeseenResult): number => {
    const at = proposed.indexOf(resultKeyOf(each))
    return at < 0 ? proposed.length : at
  }
  const isProposed = proposed.includes(key)
  const next = isProposed ? moment : { ...moment, aspect: shapeOfNext(plan, original) }
  const moments = [...planned, next].toSorted((one, other) => placeOf(one) - placeOf(other))
  return { ...withNewMoments(plan, moments, original), others: others.filter(isOther) }
}
