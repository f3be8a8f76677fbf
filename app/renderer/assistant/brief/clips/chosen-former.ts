import {
  type AgentBrief,
  type ClipSet,
  formerIn,
  isNewClip,
  type Project,
  withBack,
} from '../../../foundation/api/index.ts'
import type { PlannedClip } from './plan-in-step.ts'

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
