/*
 * Supplies the timeline with its voice-over parts: the row a take will land on, a record button
 * for the header and the block that shows the take. The lane follows the session's phase, and
 * without a lane the hook returns nothing.
 */
import { useMemo } from 'react'

import { useSessionValue } from '../../canvas/interaction/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { type TimelineVoiceOver, timelineRows } from '../../timeline/index.ts'
import {
  takeLaneRow,
  takeStartTicks,
  useVoiceOverSession,
  useVoiceOverState,
  type VoiceOverSession,
} from '../session/index.ts'
import { VoiceOverRecordButton } from './voice-over-record-button.tsx'
import { VoiceOverTake } from './voice-over-take.tsx'

/** Where the take will land, while the panel is open or a take is under way. */
function useVoiceOverLane(session: VoiceOverSession, { editor, project }: EditorHost) {
  const phase = useVoiceOverState(session, (state) => state.phase)
  const isShown = useVoiceOverState(session, (state) => state.armed || state.phase !== 'idle')
  // The source of a take under way wins over the setting, which may differ from it.
  const source = useVoiceOverState(session, (state) => state.takeSource ?? state.settings.source)
  const startTime = useVoiceOverState(session, (state) => state.startTime)
  const layerId = useSessionValue(editor, () => {
    if (!isShown) return undefined
    // While processing, the row pinned in the session is used, so the lane no longer depends on
    // the playhead.
    if (phase === 'processing') return session.getState().pinnedLaneLayerId
    // A recording keeps to the time it started at; before that, the lane follows the playhead, or
    // time 0 without an editor.
    const time = phase === 'recording' ? startTime : (editor?.getObservation().time ?? 0)
    return takeLaneRow(project, source, takeStartTicks(project, time))
  })
  return useMemo((): TimelineVoiceOver['lane'] | undefined => {
    if (!isShown) return undefined
    if (layerId !== undefined) return { layerId }
    // No existing row fits. A voice take needs no position for its new row, while another source
    // goes above the first content or main row.
    if (source === 'voice') return {}
    const top = timelineRows(project).find(({ role }) => role === 'content' || role === 'main')
    return { newRowAbove: top?.layer.id }
  }, [isShown, layerId, source, project])
}

export function useVoiceOverTimeline(
  host: EditorHost,
  duration: number,
): TimelineVoiceOver | undefined {
  const session = useVoiceOverSession()
  const lane = useVoiceOverLane(session, host)
  const busy = useVoiceOverState(session, ({ phase }) => phase !== 'idle')
  if (!lane) return undefined
  return {
    lane,
    busy,
    header: <VoiceOverRecordButton host={host} session={session} />,
    // A function, because the timeline passes in the scale when it draws the block.
    block: (pixelsPerSecond) => (
      <VoiceOverTake
        host={host}
        session={session}
        duration={duration}
        pixelsPerSecond={pixelsPerSecond}
      />
    ),
  }
}
