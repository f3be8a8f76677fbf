import { type Brief, isMade, looksOf, type PlannedClip } from '../../../runs/brief.ts'
import { resultsForeseenIn } from '../../../runs/foresight/foreseen-results.ts'
import type { PlannedResults } from '../../../runs/price/new-results.ts'

/**
 * A plan that leaves finished clips alone which it would only make again as they are. One that does nothing else stays
 * as it is: that is told otherwise.
 */
export function withoutIdleChanges(brief: Brief, there: ReturnType<PlannedResults>): Brief {
  const results = resultsForeseenIn(brief)
  const idle = new Set(
    looksOf(brief).flatMap(({ projectId }, at) => (projectId && there[at] === projectId ? at : [])),
  )
  if (!results || idle.size === 0 || idle.size === brief.outputs) return brief
  const { clips = [], joining = [] } = brief
  const made = clips.filter(isMade)
  const isIdle = (clip: PlannedClip): boolean => idle.has(made.indexOf(clip))
  const hasOther = ({ projectId }: PlannedClip): boolean =>
    made.some((clip) => clip.projectId === projectId && !isIdle(clip))
  const staying = results.filter(
    ({ projectId }, at) => idle.has(at) && !hasOther({ projectId, becomes: 'kept' }),
  )
  return {
    ...brief,
    clips: clips.flatMap((clip): PlannedClip[] => {
      if (!isIdle(clip)) return [clip]
      return hasOther(clip) ? [] : [{ projectId: clip.projectId, becomes: 'kept' }]
    }),
    outputs: brief.outputs - idle.size,
    results: results.filter((_, at) => !idle.has(at)),
    // Its card may still take them in.
    joining: [...joining, ...staying],
  }
}
