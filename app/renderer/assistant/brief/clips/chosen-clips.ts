import {
  type AgentBrief,
  type Aspect,
  choosableClipIds,
  type Project,
} from '../../../foundation/api/index.ts'

type PlannedClip = NonNullable<AgentBrief['clips']>[number]
type Plan = Pick<AgentBrief, 'clips' | 'outputs' | 'format'>
type Projects = Partial<Record<string, Project>>

const shapeOf = ({ width, height }: Project): Aspect => {
  if (width === height) return '1:1'
  return height > width ? '9:16' : '16:9'
}

/** The finished clips that the card of a plan lists to choose from. */
export const choosableClips = (plan: Pick<Plan, 'clips'>, projects: Projects): Project[] =>
  choosableClipIds(plan, (id) => projects[id] !== undefined).map((id) => projects[id]!)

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

const countOf = ({ clips = [] }: Plan, becomes: PlannedClip['becomes']): number =>
  clips.filter((clip) => clip.becomes === becomes).length

/**
 * A plan that leaves a clip as it is, or does with it what it does with others. Nothing where it would
 * have nothing left to make.
 */
export function withClipToggled<Planned extends Plan>(
  plan: Planned,
  projectId: string,
  original: Plan,
  projects: Projects,
): Planned | undefined {
  const isOwn = (clip: PlannedClip): boolean => clip.projectId === projectId
  const clip = plan.clips!.find(isOwn)!
  const own = original.clips!.find(isOwn)!
  const like = original.clips!.find((each) => each.projectId && each.becomes !== 'kept')!
  // Clips that only get another length keep their shapes.
  const isOfShape = newShapeOf(like, original, projects) !== undefined
  const aspect =
    isOfShape || like.becomes !== 'changed' ? like.aspect : shapeOf(projects[projectId]!)
  const planned = own.becomes === 'kept' ? { ...like, projectId, aspect } : own
  const next: PlannedClip = clip.becomes === 'kept' ? planned : { projectId, becomes: 'kept' }
  const changed = clip.becomes === 'kept' ? next : clip
  // Clips that are only taken out leave as many to be made.
  const isMade =
    changed.becomes === 'changed' ||
    original.outputs - countOf(original, 'changed') >= countOf(original, 'replaced')
  const step = clip.becomes === 'kept' ? 1 : -1
  const outputs = plan.outputs + (isMade ? step : 0)
  const clips = plan.clips!.map((each) => (isOwn(each) ? next : each))
  return outputs > 0 ? { ...plan, clips, outputs } : undefined
}
