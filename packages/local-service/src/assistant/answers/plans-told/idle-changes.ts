import { type Brief, isMade, looksOf, type PlannedClip } from '../../../runs/brief.ts'
import { resultsForeseenIn } from '../../../runs/foresight/foreseen-results.ts'
import type { PlannedResults } from '../../../runs/price/new-results.ts'

/**
 * A plan that leaves finished clips alone which it would only make again as they are, and makes none that is just like
 * another one that stays. One that does nothing else stays as it is: that is told otherwise.
 */
export function withoutIdleChanges(brief: Brief, there: ReturnType<PlannedResults>): Brief {
  const results = resultsForeseenIn(brief)
  const { clips = [], joining = [] } = brief
  const isStaying = (id: string): boolean =>
    clips.some(
      ({ projectId, becomes, isBeside }) => projectId === id && (becomes === 'kept' || isBeside),
    )
  const idle = new Set(
    looksOf(brief).flatMap(({ projectId }, at) => {
      const same = there[at]
      return same && (same === projectId || isStaying(same)) ? at : []
    }),
  )
  if (!results || idle.size === 0 || idle.size === brief.outputs) return brief
  const made = clips.filter(isMade)
  const isIdle = (clip: PlannedClip): boolean => idle.has(made.indexOf(clip))
  const hasOther = ({ projectId }: PlannedClip): boolean =>
    made.some((clip) => clip.projectId === projectId && !isIdle(clip))
  /** A further version replaces none that would come out as it is. */
  const hasSelf = ({ projectId }: PlannedClip): boolean =>
    projectId !== undefined &&
    made.some((clip, at) => clip.projectId === projectId && there[at] === projectId)
  const staying = results.filter(
    ({ projectId }, at) => projectId && idle.has(at) && !hasOther({ projectId, becomes: 'kept' }),
  )
  return {
    ...brief,
    clips: clips.flatMap((clip): PlannedClip[] => {
      if (!isIdle(clip)) return [hasSelf(clip) ? { ...clip, isBeside: true } : clip]
      const { projectId, isBeside } = clip
      if (!projectId || hasOther(clip)) return []
      const isAsItIs = isBeside || there[made.indexOf(clip)] === projectId
      return [
        isAsItIs ? { projectId, becomes: 'kept' } : { projectId, becomes: 'replaced', isOut: true },
      ]
    }),
    outputs: brief.outputs - idle.size,
    results: results.filter((_, at) => !idle.has(at)),
    // Its card may still take them in.
    joining: [...joining, ...staying],
  }
}
