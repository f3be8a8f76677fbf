import { useSessionValue } from '../../canvas/interaction/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { useVoiceOverState } from './session-hooks.ts'
import type { VoiceOverSession } from './voice-over-session.ts'

const twoDigits = (count: number) => String(count).padStart(2, '0')

/** "0:05", "12:30", "1:02:03". */
export function formatTakeTime(time: number): string {
  const hours = Math.floor(time / 3600)
  const minutes = Math.floor((time % 3600) / 60)
  const seconds = twoDigits(Math.floor(time % 60))
  return hours > 0 ? `${hours}:${twoDigits(minutes)}:${seconds}` : `${minutes}:${seconds}`
}

/** How long the take has run; before one, where it would begin. */
export function useTakeTime({ editor }: EditorHost, session: VoiceOverSession): string {
  const startTime = useVoiceOverState(session, (state) => state.startTime)
  return useSessionValue(editor, () =>
    formatTakeTime(Math.max(0, (editor?.getObservation().time ?? 0) - startTime)),
  )
}
