/*
 * Carries a take from start to end with one button, whose mark, text and colours follow from the
 * session's phase. A click asks mayAdd first and reaches toggleRecording, run through the host,
 * only if that agrees. The button is disabled while a take is processed, while the host has no
 * editor, and when an idle session has a composition of zero length.
 */
import { compositionDurationTicks } from '@kavrix/editor-document'
import { useTranslation } from 'react-i18next'

import { Button, Spinner } from '../../../design-system/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { useMayAddMedia } from '../../parts/index.ts'
import {
  useTakeTime,
  useVoiceOverErrorToast,
  useVoiceOverState,
  type VoiceOverSession,
} from '../session/index.ts'

export function CameraVoiceRecordButton({
  host,
  session,
}: {
  host: EditorHost
  session: VoiceOverSession
}) {
  const { t } = useTranslation('editor', { keyPrefix: 'voice_over_panel.record' })
  const report = useVoiceOverErrorToast()
  const mayAdd = useMayAddMedia(host)
  const phase = useVoiceOverState(session, (state) => state.phase)
  const count = useVoiceOverState(session, (state) => state.countdown)
  const time = useTakeTime(host, session)
  // A take lasts as long as the video plays.
  const hasNothingToPlay = phase === 'idle' && compositionDurationTicks(host.project) === 0
  // In both phases nothing has been recorded yet, so the button offers to cancel rather than to
  // stop.
  const isStarting = phase === 'requesting' || phase === 'countdown'

  // The countdown is tested first because its number replaces both the mark and the phase's usual
  // text. The last return serves requesting, processing and a countdown whose count is 0, all with
  // a spinner.
  function content() {
    if (count > 0) return { text: t('starting_in', { count }) }
    if (phase === 'idle') {
      return {
        mark: <span className="size-2.5 rounded-full bg-current" />,
        text: t('start', { time }),
      }
    }
    if (phase === 'recording') {
      return {
        mark: <span className="size-2.5 rounded-[2px] bg-recording" />,
        text: t('stop', { time }),
      }
    }
    return { mark: <Spinner className="size-4" />, text: t(isStarting ? 'cancel' : 'processing') }
  }

  const { mark, text } = content()
  return (
    <Button
      className="w-full text-body-2 tabular-nums"
      variant={phase === 'idle' ? 'solid' : 'tinted'}
      intent={phase === 'idle' || isStarting ? 'main' : 'neutral'}
      aria-pressed={phase === 'recording'}
      disabled={phase === 'processing' || !host.editor || hasNothingToPlay}
      onClick={() => mayAdd() && host.run(() => session.toggleRecording(report))}
    >
      {mark}
      {text}
    </Button>
  )
}
