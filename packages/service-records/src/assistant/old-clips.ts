import type { AgentBrief } from './brief.ts'
import type { PlannedClip } from './planned-clip.ts'

type Plan = Pick<AgentBrief, 'clips'>

const changedIn = ({ clips = [] }: Plan): PlannedClip[] =>
  clips.filter(({ becomes }) => becomes === 'changed')

/** Whether a plan keeps the old ones of all clips that it changes; nothing where it changes none */
export function keepsOldClips(plan: Plan): boolean | undefined {
  const changed = changedIn(plan)
  return changed.length > 0 ? changed.every(({ isBeside }) => isBeside) : undefined
}

/**
 * A plan that keeps the old ones of all clips that it changes, or doesn't: then only those stay of which it was proposed
 * beside others that go.
 */
export function withOldClips<Planned extends Plan>(
  plan: Planned,
  areKept: boolean,
  original: Plan = plan,
): Planned {
  const staying = keepsOldClips(original) ? [] : changedIn(original).filter((each) => each.isBeside)
  const isStaying = ({ projectId, aspect }: PlannedClip): boolean =>
    staying.some((each) => each.projectId === projectId && each.aspect === aspect)
  const clips = plan.clips?.map((clip) => {
    const { isBeside: _before, ...changed } = clip
    if (clip.becomes !== 'changed') return clip
    return areKept || isStaying(clip) ? { ...changed, isBeside: true } : changed
  })
  return { ...plan, clips }
}
