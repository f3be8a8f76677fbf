import {
  type AgentBrief,
  type Aspect,
  type ClipSet,
  formerIn,
  isNewClip,
  MOST_OUTPUTS,
  type PlannedClip,
  type Project,
  versionsMadeOf,
  withBack,
} from '../../../foundation/api/index.ts'
import { withClipOpened, withClipToggled } from './chosen-clips.ts'
import { withShapesChosen } from './chosen-shapes.ts'
import { shapeOf } from './clip-shapes.ts'
import type { Plan as WholePlan } from './plan-in-step.ts'

type Plan = Pick<AgentBrief, 'clips'>

/** The clips from before that a plan of clips does nothing with, as far as they are still there, the latest first */
export const formerClips = (
  { clips = [], goal, baseProject }: Pick<AgentBrief, 'clips' | 'goal' | 'baseProject'>,
  sets: ClipSet[],
  projects: Partial<Record<string, Project>>,
): Project[] =>
  (goal === 'EDIT' || baseProject ? [] : formerIn(sets))
    .filter((id) => clips.every(({ projectId }) => projectId !== id))
    .flatMap((id) => projects[id] ?? [])

/** A plan that brings a clip from before back to its place, or leaves it away after another click */
export function withFormerToggled<Planned extends Plan>(
  plan: Planned,
  id: string,
  sets: ClipSet[],
): Planned {
  const { clips = [] } = plan
  const others = clips.filter(({ projectId }) => projectId !== id)
  if (others.length < clips.length) return { ...plan, clips: others }
  const present = new Set(clips.flatMap(({ projectId }) => projectId ?? []))
  const standing = withBack([...sets, [...present]], {}, id, true)
  const next = standing[standing.indexOf(id) + 1]
  const at = next
    ? clips.findIndex(({ projectId }) => projectId === next)
    : clips.findLastIndex((clip) => !isNewClip(clip)) + 1
  const back: PlannedClip = { projectId: id, becomes: 'kept', isBack: true }
  return { ...plan, clips: clips.toSpliced(at, 0, back) }
}

/**
 * A plan in which a clip from before comes back in this shape: in another one than it has, it is made anew. Nothing where that
 * would be too much, or nobody knows what it shows.
 */
export function withFormerShaped<Planned extends WholePlan>(
  plan: Planned,
  projectId: string,
  shape: Aspect,
  original: WholePlan,
  projects: Partial<Record<string, Project>>,
): Planned | undefined {
  const made = versionsMadeOf(plan.results ?? [], projectId)
  if (shape === shapeOf(projects[projectId]!))
    return made ? withClipToggled(plan, projectId, original, projects) : plan
  if (made) return withShapesChosen(plan, made, [shape], original, projects)
  const asItIs = plan.further?.find((each) => each.projectId === projectId)
  if (!asItIs || plan.outputs >= MOST_OUTPUTS) return undefined
  return withClipOpened(plan, { ...asItIs, aspect: shape }, original)
}
