import {
  type Aspect,
  type ForeseenResult,
  inShapes,
  MOST_OUTPUTS,
  type PlannedClip,
  type Project,
  resultKeyOf,
  type Versions,
  versionsApart,
  versionsMadeOf,
} from '../../../foundation/api/index.ts'
import { clipsShaped } from './clip-shapes.ts'
import { newMomentsOf, type Plan, withNewMoments } from './plan-in-step.ts'

type Projects = Partial<Record<string, Project>>

/** What a plan makes, each clip with all of its versions */
export function clipsMadeBy({ results = [] }: Pick<Plan, 'results'>): Versions[] {
  const finished = new Set(results.flatMap(({ projectId }) => projectId ?? []))
  return [
    ...[...finished].map((id) => versionsMadeOf(results, id)!),
    ...versionsApart(newMomentsOf({ results })),
  ]
}

/** Each in the place of the one that it follows, and further ones behind the last of them */
const inTheirPlaces = <Each>(
  all: Each[],
  placeOf: (each: Each) => number,
  next: Each[],
): Each[] => {
  const last = Math.max(...all.map(placeOf).filter((at) => at < next.length))
  return all.flatMap((each) => {
    const at = placeOf(each)
    if (at < 0) return each
    return next.slice(at, at === last ? next.length : at + 1)
  })
}

/** A plan that makes a clip once in each of these shapes. Nothing where it would be too much, or none is left. */
export function withShapesChosen<Planned extends Plan>(
  plan: Planned,
  versions: Versions,
  shapes: Aspect[],
  original: Plan,
  projects: Projects = {},
): Planned | undefined {
  const outputs = plan.outputs + shapes.length - versions.length
  if (shapes.length === 0 || outputs > MOST_OUTPUTS) return undefined
  const keys = versions.map(resultKeyOf)
  const results = inTheirPlaces(
    plan.results!,
    (each) => keys.indexOf(resultKeyOf(each)),
    inShapes(versions, shapes),
  )
  const [{ projectId }] = versions
  if (!projectId) return withNewMoments(plan, newMomentsOf({ results }), original)
  const before = versions.map(({ aspect }) => aspect)
  const placeOf = (clip: PlannedClip): number =>
    clip.projectId === projectId && clip.becomes === 'changed'
      ? before.indexOf(clip.aspect ?? plan.format.aspect)
      : -1
  const own = plan.clips!.filter((each) => placeOf(each) >= 0)
  const next = clipsShaped(
    own.toSorted((one, other) => placeOf(one) - placeOf(other)),
    shapes,
    original,
    projects[projectId],
  )
  return { ...plan, clips: inTheirPlaces(plan.clips!, placeOf, next), outputs, results }
}

/** The shape that all clips of a plan have */
export function sharedShapeOf({ results = [] }: Pick<Plan, 'results'>): Aspect | undefined {
  const [shape, ...others] = new Set(results.map(({ aspect }) => aspect))
  return others.length === 0 ? shape : undefined
}

/** A plan that makes all of its clips in this shape, and in no other one; so does whatever comes in later. */
export function withShapeOfAll<Planned extends Plan>(
  plan: Planned,
  shape: Aspect,
  original: Plan,
  projects?: Projects,
): Planned {
  const shaped = clipsMadeBy(plan).reduce(
    (next, versions) => withShapesChosen(next, versions, [shape], original, projects) ?? next,
    plan,
  )
  const inShape = (left?: ForeseenResult[]): ForeseenResult[] | undefined =>
    left && clipsMadeBy({ results: left }).flatMap((versions) => inShapes(versions, [shape]))
  return { ...shaped, others: inShape(shaped.others), joining: inShape(shaped.joining) }
}
