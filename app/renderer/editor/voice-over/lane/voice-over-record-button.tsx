/*
 * The one button that starts, cancels and stops a voice-over take. Its label, icon and disabled
 * state all follow from the session's phase, and a click always goes to toggleRecording after the
 * check for adding media.
 */
import { MicIcon, VideoIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn, IconButton } from '../../../design-system/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { useMayAddMedia } from '../../parts/index.ts'
import {
  useVoiceOverErrorToast,
  useVoiceOverState,
  type VoiceOverSession,
} from '../session/index.ts'

/**
 * Asking for the device and counting down share one label, since a click then calls the take off.
 */
const LABELS = {
  idle: 'record',
  requesting: 'cancel',
  countdown: 'cancel',
  recording: 'stop',
  processing: 'processing',
} as const

export function VoiceOverRecordButton({
  host,
  session,
}: {
  host: EditorHost
  session: VoiceOverSession
}) {
  const { t } = useTranslation('editor')
  const report = useVoiceOverErrorToast()
  const mayAdd = useMayAddMedia(host)
  const phase = useVoiceOverState(session, (state) => state.phase)
  const countdown = useVoiceOverState(session, (state) => state.countdown)
  // While a take is under way, the icon shows what is being recorded, even if the setting names
  // another source.
  const source = useVoiceOverState(session, (state) => state.takeSource ?? state.settings.source)
  const label = t(`timeline.voice_over.${LABELS[phase]}`)

  // The countdown number comes first, then the stop square, then the source icon, which pulses
  // while the device is being requested.
  function content() {
    if (countdown > 0)
      return <span className="text-caption-highlight tabular-nums">{countdown}</span>
    if (phase === 'recording') return <span className="size-2.5 rounded-[2px] bg-recording" />
    const SourceIcon = source === 'camera' ? VideoIcon : MicIcon
    return <SourceIcon className={cn(phase === 'requesting' && 'animate-record-pulse')} />
  }

  return (
    <IconButton
      size="xs"
      variant="ghost"
      intent="danger"
      shape="pill"
      className="pointer-events-auto"
      title={label}
      aria-label={label}
      aria-pressed={phase === 'recording'}
      disabled={phase === 'processing' || !host.editor}
      onClick={() => mayAdd() && host.run(() => session.toggleRecording(report))}
    >
      {content()}
    </IconButton>
  )
}
