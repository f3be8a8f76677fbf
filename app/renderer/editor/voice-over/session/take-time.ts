import { formatDurationText } from '../../../design-system/index.ts'
import { useSessionValue } from '../../canvas/interaction/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { useVoiceOverState } from './session-hooks.ts'
import type { VoiceOverSession } from './voice-over-session.ts'

/** How long the take has run; before one, where it would begin. */
export function useTakeTime({ editor }: EditorHost, session: VoiceOverSession): string {
  const startTime = useVoiceOverState(session, (state) => state.startTime)
  return useSessionValue(editor, () =>
    formatDurationText((editor?.getObservation().time ?? 0) - startTime),
  )
}
