import {
  type Aspect,
  choosableClipIds,
  type ForeseenResult,
  inShapes,
  joiningClips,
  keepsOldClips,
  MOST_OUTPUTS,
  type PlannedClip,
  type Project,
  untouchedClipIds,
  type Versions,
  versionsMadeOf,
  withOldClips,
} from '../../../foundation/api/index.ts'
import { clipsShaped, shapeOf } from './clip-shapes.ts'
import { isShownAgain, withoutDoubles, withoutRepeats } from './idle-clips.ts'
import { countOf, type Plan } from './plan-in-step.ts'

type Projects = Partial<Record<string, Project>>

const isIn =
  (projects: Projects) =>
  (id: string): boolean =>
    projects[id] !== undefined

/** The finished clips that the card of a plan lists to choose from. */
export const choosableClips = (
  plan: Pick<Plan, 'clips' | 'outputs' | 'results'>,
  projects: Projects,
): Project[] => choosableClipIds(plan, isIn(projects)).map((id) => projects[id]!)

/** Those that it leaves alone, together with all others */
export const untouchedClips = (
  plan: Pick<Plan, 'clips' | 'outputs'>,
  projects: Projects,
): Project[] => untouchedClipIds(plan, isIn(projects)).map((id) => projects[id]!)

/** What a clip says, or would say, comes back as it was last chosen, in the shapes that it is to have now. */
function withResultsOf(
  next: PlannedClip[],
  { results, joining = [], format }: Plan,
): Pick<Plan, 'results' | 'joining'> {
  if (!results) return {}
  const [{ projectId, becomes }] = next as [PlannedClip]
  const place = becomes === 'changed' ? 'results' : 'joining'
  const isOwn = (each: ForeseenResult): boolean => each.projectId === projectId
  const versions = versionsMadeOf([...results, ...joining], projectId!) ?? []
  const shapes = next.map(({ aspect }) => aspect ?? format.aspect)
  const own =
    place === 'results' && versions.length > 0 ? inShapes(versions as Versions, shapes) : versions
  const others = {
    results: results.filter((each) => !isOwn(each)),
    joining: joining.filter((each) => !isOwn(each)),
  }
  return { ...others, [place]: [...others[place], ...own] }
}

/** A clip that comes in again does so in the shapes that were last chosen for it. */
function asLastShaped(
  planned: PlannedClip[],
  { joining = [] }: Plan,
  original: Plan,
  project?: Project,
): PlannedClip[] {
  const shapes = versionsMadeOf(joining, planned[0]!.projectId!)?.map(({ aspect }) => aspect)
  const told = new Set(planned.map(({ aspect = original.format.aspect }) => aspect))
  const isAsTold = !shapes || told.symmetricDifference(new Set(shapes)).size === 0
  return isAsTold ? planned : clipsShaped(planned, shapes, original, project)
}

/** A clip that comes in keeps its old one, or not, as somebody has chosen that since for those that are in. */
function asOthers(planned: PlannedClip[], plan: Plan, original: Plan): PlannedClip[] {
  const changed = new Set(
    plan.clips!.flatMap(({ projectId, becomes }) => (becomes === 'changed' ? projectId : [])),
  )
  const proposed = original.clips!.filter(({ projectId }) => changed.has(projectId))
  const [areKept, wereKept] = [keepsOldClips(plan), keepsOldClips({ clips: proposed })]
  const isChosen = areKept !== undefined && wereKept !== undefined && areKept !== wereKept
  return isChosen ? withOldClips({ clips: planned }, areKept).clips! : planned
}

/**
 * A plan that makes a finished clip anew as it does others, or takes it out, and leaves it as it is after another click.
 * Nothing where it would be too much, or nobody knows what the clip would show.
 */
export function withClipToggled<Planned extends Plan>(
  plan: Planned,
  projectId: string,
  original: Plan,
  projects: Projects,
  change: 'changed' | 'replaced' = 'changed',
): Planned | undefined {
  const isOwn = (clip: { projectId?: string }): boolean => clip.projectId === projectId
  const shapeIn = (id: string): Aspect | undefined => projects[id] && shapeOf(projects[id])
  const [present, told] = [plan, original].map(({ clips = [] }) => clips.filter(isOwn)) as [
    PlannedClip[],
    PlannedClip[],
  ]
  // Only somebody's click has brought back what was not proposed.
  const proposed = told.length > 0 ? told : [{ projectId, becomes: 'kept' as const, isBack: true }]
  const { place } = present[0]!
  const end = present[0]!.becomes === change ? 'kept' : change
  const planned = (): PlannedClip[] => {
    if (proposed[0]!.becomes === end) return proposed
    if (end === 'changed') return joiningClips(original, projectId, shapeIn)
    const clip: PlannedClip = { projectId, becomes: end, place }
    if (end === 'replaced') return [{ ...clip, isOut: true }]
    // One that went before, and was to be made anew, comes back as it was.
    return [projects[projectId]?.isEarlier ? { ...clip, isBack: true } : clip]
  }
  const next =
    end === 'changed'
      ? asOthers(asLastShaped(planned(), plan, original, projects[projectId]), plan, original)
      : planned()
  const outputs = plan.outputs - countOf(present, 'changed') + countOf(next, 'changed')
  if (outputs > MOST_OUTPUTS) return undefined
  const at = plan.clips!.findIndex(isOwn)
  const clips = plan.clips!.filter((each) => !isOwn(each)).toSpliced(at, 0, ...next)
  const own = withResultsOf(next, plan)
  // Where nobody has found what it would show, something else would come in its place.
  const isLost = end === 'changed' && !own.results?.some(isOwn)
  const isOfChanges = countOf(original.clips, 'changed') > 0
  if (isLost && (original.results || !isOfChanges)) return undefined
  return { ...plan, clips, outputs, ...own }
}

/** A finished clip that was put together, as it is; nothing where a plan has no room for another version of it */
export const joinedAsItIs = (
  { further = [], outputs }: Plan,
  projectId: string,
): ForeseenResult | undefined =>
  outputs < MOST_OUTPUTS
    ? further.find((each) => each.projectId === projectId && each.story?.whole)
    : undefined

/** A plan that makes a finished clip anew just as it is, for somebody to change something of it alone */
export function withClipOpened<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  original: Plan,
): Planned {
  const { projectId, aspect } = clip
  const isOther = (each: { projectId?: string }): boolean => each.projectId !== projectId
  const next = asOthers([{ projectId, becomes: 'changed', aspect, isAsLong: true }], plan, original)
  const { clips = [], outputs, results = [], joining } = plan
  return {
    ...plan,
    clips: clips.flatMap((each) => (isOther(each) ? each : next)),
    outputs: outputs + 1,
    results: [...results, clip],
    joining: joining?.filter(isOther),
  }
}

/** A plan that leaves those clips alone which it would only make again as they are. */
export function withoutIdleClips<Planned extends Plan>(
  plan: Planned,
  original: Plan,
  projects: Projects = {},
): Planned {
  const made = Map.groupBy(plan.results ?? [], ({ projectId = '' }) => projectId)
  const idle = [...made].flatMap(([projectId, versions]) => {
    const project = projects[projectId]
    return project && versions.every((each) => isShownAgain(plan, each, project)) ? projectId : []
  })
  const left = idle.reduce(
    (next, projectId) => withClipToggled(next, projectId, original, projects) ?? next,
    plan,
  )
  return withoutRepeats(withoutDoubles(left, projects), original, projects)
}
