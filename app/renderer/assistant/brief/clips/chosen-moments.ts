import { type ForeseenResult, resultKeyOf } from '../../../foundation/api/index.ts'
import {
  fillsPlaces,
  newMomentsOf,
  type Plan,
  type PlannedClip,
  planInStep,
} from './plan-in-step.ts'

/**
 * The finished clips of a plan that has so many new ones for those that go. Where there are fewer, the last ones stay
 * until others come for them.
 */
function clipsGivingWay(clips: PlannedClip[], places: number): PlannedClip[] {
  let left = places
  return clips.map(({ isWaiting, ...clip }) => {
    if (clip.becomes !== 'replaced' && !isWaiting) return clip
    return left-- > 0
      ? { ...clip, becomes: 'replaced' }
      : { ...clip, becomes: 'kept', isWaiting: true }
  })
}

/** A plan whose new clips no longer show a moment, or show it as well. Nothing where it would be too much. */
export function withMomentToggled<Planned extends Plan>(
  plan: Planned,
  moment: ForeseenResult,
  original: Plan = plan,
): Planned | undefined {
  const { clips, outputs, results = [], others = [] } = plan
  const key = resultKeyOf(moment)
  const isOther = (each: ForeseenResult): boolean => resultKeyOf(each) !== key
  const isPlanned = !results.every(isOther)
  const change = isPlanned ? -1 : 1
  const places = newMomentsOf(plan).length + change
  const next = {
    ...plan,
    ...(clips && fillsPlaces(original) && { clips: clipsGivingWay(clips, places) }),
    outputs: outputs + change,
    // The last of the one list is the next to go, the first of the other the next to come.
    ...(isPlanned
      ? { results: [...results.filter(isOther), moment] }
      : { others: [moment, ...others.filter(isOther)] }),
  }
  return planInStep(next, original)
}
