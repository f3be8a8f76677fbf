import { type Aspect, type ForeseenResult, resultKeyOf } from '../../../foundation/api/index.ts'
import { newMomentsOf, type Plan, withNewMoments } from './plan-in-step.ts'

/** A plan that makes a clip in this shape. */
export function withShapeChosen<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  aspect: Aspect,
  original: Plan,
): Planned {
  const key = resultKeyOf(clip)
  const shaped = (each: ForeseenResult): ForeseenResult =>
    resultKeyOf(each) === key ? { ...each, aspect } : each
  if (!clip.projectId) return withNewMoments(plan, newMomentsOf(plan).map(shaped), original)
  const clips = plan.clips?.map((each) => {
    const { projectId, becomes, aspect: own = plan.format.aspect } = each
    const isMeant = projectId === clip.projectId && becomes === 'changed' && own === clip.aspect
    return isMeant ? { ...each, aspect } : each
  })
  return { ...plan, clips, results: plan.results?.map(shaped) }
}
