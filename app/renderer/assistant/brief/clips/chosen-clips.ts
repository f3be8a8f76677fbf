import {
  type Aspect,
  choosableClipIds,
  type ForeseenResult,
  joiningClips,
  keepsOldClips,
  MOST_OUTPUTS,
  type Project,
  untouchedClipIds,
  withOldClips,
} from '../../../foundation/api/index.ts'
import { countOf, type Plan, type PlannedClip } from './plan-in-step.ts'

type Projects = Partial<Record<string, Project>>

export const shapeOf = ({ width, height }: Project): Aspect => {
  if (width === height) return '1:1'
  return height > width ? '9:16' : '16:9'
}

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
export const untouchedClips = (plan: Pick<Plan, 'clips'>, projects: Projects): Project[] =>
  untouchedClipIds(plan, isIn(projects)).map((id) => projects[id]!)

/** The shape that a clip gets by a plan, if it is another one than it has. */
export function newShapeOf(
  { becomes, aspect, projectId = '' }: PlannedClip,
  { format }: Pick<Plan, 'format'>,
  projects: Projects,
): Aspect | undefined {
  const project = projects[projectId]
  const next = aspect ?? format.aspect
  return becomes === 'changed' && project && shapeOf(project) !== next ? next : undefined
}

/** What a clip says, or would say, comes back as it was last chosen, in the shapes that it is to have now. */
function withResultsOf(
  next: PlannedClip[],
  { results, joining = [], format }: Plan,
): Pick<Plan, 'results' | 'joining'> {
  if (!results) return {}
  const [{ projectId, becomes }] = next as [PlannedClip]
  const place = becomes === 'changed' ? 'results' : 'joining'
  const isOwn = (each: ForeseenResult): boolean => each.projectId === projectId
  const own = [...results, ...joining]
    .filter(isOwn)
    .map((each, at) =>
      place === 'results' ? { ...each, aspect: next[at]?.aspect ?? format.aspect } : each,
    )
  const others = {
    results: results.filter((each) => !isOwn(each)),
    joining: joining.filter((each) => !isOwn(each)),
  }
  return { ...others, [place]: [...others[place], ...own] }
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

/** A plan that leaves a clip as it is, or does with it what it does with others. */
export function withClipToggled<Planned extends Plan>(
  plan: Planned,
  projectId: string,
  original: Plan,
  projects: Projects,
): Planned | undefined {
  const isOwn = (clip: { projectId?: string }): boolean => clip.projectId === projectId
  const proposed = original.clips!.filter(isOwn)
  const isProposed = proposed.some(({ becomes }) => becomes !== 'kept')
  const shapeIn = (id: string): Aspect | undefined => projects[id] && shapeOf(projects[id])
  const planned = isProposed ? proposed : joiningClips(original, projectId, shapeIn)
  const kept: PlannedClip[] = isProposed ? [{ projectId, becomes: 'kept' }] : proposed
  const present = plan.clips!.filter(isOwn)
  const next = present[0]!.becomes === 'kept' ? asOthers(planned, plan, original) : kept
  const outputs = plan.outputs - countOf(present, 'changed') + countOf(next, 'changed')
  if (outputs > MOST_OUTPUTS) return undefined
  const at = plan.clips!.findIndex(isOwn)
  const clips = plan.clips!.filter((each) => !isOwn(each)).toSpliced(at, 0, ...next)
  const own = withResultsOf(next, plan)
  // Where nobody has found what it would show, something else would come in its place.
  const isLost = next[0]!.becomes === 'changed' && !own.results?.some(isOwn)
  if (original.results && isLost) return undefined
  return { ...plan, clips, outputs, ...own }
}
