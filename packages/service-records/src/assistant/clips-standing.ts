import type { AgentBrief } from './brief.ts'

type PlannedClip = NonNullable<AgentBrief['clips']>[number]
type Ending = Pick<PlannedClip, 'projectId' | 'becomes' | 'isBeside'>

/** Whether a plan makes it anew, of a film or of other clips */
export const isNewClip = ({ becomes }: Pick<PlannedClip, 'becomes'>): boolean =>
  becomes === 'new' || becomes === 'joined'

/**
 * What a run has made of the clips that it changes, and what else: it makes those that its plan names in their order, and
 * then all others.
 */
export function resultsApart(
  clips: Ending[],
  projectIds: string[],
): { changed: string[]; added: string[] } {
  const made = clips.filter((clip) => clip.becomes === 'changed' || isNewClip(clip))
  const isChanged = (_id: string, at: number): boolean => made[at]?.becomes === 'changed'
  return {
    changed: projectIds.filter(isChanged),
    added: projectIds.filter((id, at) => !isChanged(id, at)),
  }
}

/**
 * All results that belong together after a run: new ones stand in the places of those that they follow,
 * and where fewer could be made than were planned, no more go than come.
 */
export function madeAfter(clips: Ending[] = [], projectIds: string[], planned = 0): string[] {
  const { changed, added } = resultsApart(clips, projectIds)
  let missing = planned - projectIds.length
  const beside: string[] = []
  const there = clips.map(({ projectId = '', becomes, isBeside }) => {
    if (becomes === 'kept') return [projectId]
    const next = (becomes === 'changed' ? changed : added).splice(0, 1)
    const isLeft = becomes === 'replaced' && next.length === 0 && missing-- > 0
    // "The third one" is still the third.
    if (isBeside) beside.push(...next)
    return isBeside || isLeft ? [projectId] : next
  })
  const end = clips.findLastIndex((clip) => !isNewClip(clip)) + 1
  return [...new Set([...there.slice(0, end), beside, ...there.slice(end), added].flat())]
}
