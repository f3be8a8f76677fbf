/*
 * Lays the take's visuals over the preview: the camera, the countdown and the recording badge,
 * each shown according to the session's state. The layer itself lets pointer events through, and
 * the camera frame takes them back for its own area.
 */
import { useSessionValue } from '../../canvas/interaction/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { useVoiceOverSession, useVoiceOverState } from '../session/index.ts'
import { RecBadge } from './rec-badge.tsx'
import { VoiceOverCameraPreview } from './voice-over-camera-preview.tsx'

type VoiceOverStageProps = { host: EditorHost; width: number; height: number }

export function VoiceOverStage({ host, width, height }: VoiceOverStageProps) {
  const session = useVoiceOverSession()
  const phase = useVoiceOverState(session, (state) => state.phase)
  // Above zero only while counting down. It also keys the number's span, so each new number mounts
  // afresh and its animation plays again.
  const countdown = useVoiceOverState(session, (state) => state.countdown)
  const camera = useVoiceOverState(session, (state) => state.cameraStream)
  const isPlaying = useSessionValue(host.editor, () => host.editor?.getState().playing)
  // Outside a take, the live camera gives way while the preview plays, and returns when it stops.
  const showsCamera = phase === 'countdown' || phase === 'recording' || !isPlaying
  return (
    <div
      data-voice-over-stage=""
      aria-live="polite"
      className="pointer-events-none absolute inset-0"
    >
      {camera && showsCamera && (
        <VoiceOverCameraPreview session={session} stream={camera} width={width} height={height} />
      )}
      {countdown > 0 && (
        <div className="absolute inset-0 grid place-items-center bg-black/40 text-[96px] font-bold text-white">
          <span key={countdown} className="motion-safe:animate-count-pop">
            {countdown}
          </span>
        </div>
      )}
      {phase === 'recording' && <RecBadge host={host} session={session} />}
    </div>
  )
}
