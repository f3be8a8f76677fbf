import {
  type Aspect,
  inShapes,
  MOST_OUTPUTS,
  resultKeyOf,
  type Versions,
  versionsApart,
} from '../../../foundation/api/index.ts'
import { newMomentsOf, type Plan, withNewMoments } from './plan-in-step.ts'

/** What a plan makes, each clip with all of its versions */
export const clipsMadeBy = ({ results = [] }: Pick<Plan, 'results'>): Versions[] => {
  const finished = Map.groupBy(
    results.filter(({ projectId }) => projectId),
    ({ projectId }) => projectId,
  )
  return [...(finished.values() as Iterable<Versions>), ...versionsApart(newMomentsOf({ results }))]
}

/** A plan that makes a clip once in each of these shapes. Nothing where it would be too much, or none is left. */
export function withShapesChosen<Planned extends Plan>(
  plan: Planned,
  versions: Versions,
  shapes: Aspect[],
  original: Plan,
): Planned | undefined {
  const outputs = plan.outputs + shapes.length - versions.length
  if (shapes.length === 0 || outputs > MOST_OUTPUTS) return undefined
  const [{ projectId }] = versions
  const keys = versions.map(resultKeyOf)
  const results = plan.results?.flatMap((each) => {
    const at = keys.indexOf(resultKeyOf(each))
    if (at < 0) return each
    return at === 0 ? inShapes(versions, shapes) : []
  })
  if (!projectId) return withNewMoments(plan, newMomentsOf({ results }), original)
  const own = plan.clips!.filter(
    (each) => each.projectId === projectId && each.becomes === 'changed',
  )
  const clips = plan.clips!.flatMap((each) => {
    if (!own.includes(each)) return each
    if (each !== own[0]) return []
    const { place } = each
    return shapes.map((aspect, at) => {
      // A further version stands behind the first one.
      const further = place === undefined ? each : { ...each, place: place + at }
      return { ...(own[at] ?? further), aspect }
    })
  })
  return { ...plan, clips, outputs, results }
}

/** The shape that all clips of a plan have */
export function sharedShapeOf({ results = [] }: Pick<Plan, 'results'>): Aspect | undefined {
  const [shape, ...others] = new Set(results.map(({ aspect }) => aspect))
  return others.length === 0 ? shape : undefined
}

/** A plan that makes all of its clips in this shape, and in no other one */
export const withShapeOfAll = <Planned extends Plan>(
  plan: Planned,
  shape: Aspect,
  original: Plan,
): Planned =>
  clipsMadeBy(plan).reduce(
    (next, versions) => withShapesChosen(next, versions, [shape], original) ?? next,
    plan,
  )
