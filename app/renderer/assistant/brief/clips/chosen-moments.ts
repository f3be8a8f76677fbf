import { type ForeseenResult, resultKeyOf } from '../../../foundation/api/index.ts'
import { fillsPlaces, newMomentsOf, type Plan, planInStep } from './plan-in-step.ts'

/**
 * A plan whose new clips no longer show a moment, or show it as well. Nothing where it would have nothing
 * left to make, or too much. Of the finished clips that were chosen to be replaced, the last ones stay as
 * long as no new ones come for them.
 */
export function withMomentToggled<Planned extends Plan>(
  plan: Planned,
  moment: ForeseenResult,
  original: Plan = plan,
  finished = plan.clips,
): Planned | undefined {
  const { outputs, results = [], others = [] } = plan
  const key = resultKeyOf(moment)
  const isOther = (each: ForeseenResult): boolean => resultKeyOf(each) !== key
  const isPlanned = !results.every(isOther)
  const change = isPlanned ? -1 : 1
  let places = fillsPlaces(original) ? newMomentsOf(plan).length + change : Infinity
  const clips = finished?.map((clip) =>
    clip.becomes !== 'replaced' || places-- > 0
      ? clip
      : { projectId: clip.projectId, becomes: 'kept' as const },
  )
  const next = {
    ...plan,
    ...(clips && { clips }),
    outputs: outputs + change,
    // The last of the one list is the next to go, the first of the other the next to come.
    ...(isPlanned
      ? { results: [...results.filter(isOther), moment] }
      : { others: [moment, ...others.filter(isOther)] }),
  }
  return planInStep(next, original)
}
