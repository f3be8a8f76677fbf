/*
 * Holds the messages that lie over the camera picture: the request for the camera, the countdown
 * and the notice of a reached limit. These three read the session and give null when they have
 * nothing to say, so a parent can place them without a condition. `StatusPill` frames the short
 * texts, and its status role lets screen readers announce them.
 */
import { VideoIcon, VideoOffIcon } from 'lucide-react'
import { motion } from 'motion/react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, cn } from '../../../design-system/index.ts'
import type { ProposalRecorder } from '../../capture/index.ts'

type OverlayProps = { session: ProposalRecorder }

export function CameraPermissionOverlay({ session: { camera } }: OverlayProps) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'setup.camera' })
  // Each status other than 'ready' and 'idle' is also the key of its message, so a new one needs a
  // translation.
  const { status } = camera
  if (status === 'ready') return null
  // The failures that offer another start. 'unsupported' is not among them: it shows the
  // crossed-out icon and its message, but no button.
  const hasFailed = status === 'denied' || status === 'unavailable'
  return (
    <div className="absolute inset-0 flex flex-col items-center justify-center gap-4 p-6 text-center">
      <span className="grid size-14 place-items-center rounded-full bg-white/10 text-white/80">
        {hasFailed || status === 'unsupported' ? <VideoOffIcon /> : <VideoIcon />}
      </span>
      {status !== 'idle' && (
        <p role="status" className="max-w-72 text-body-2 text-balance text-white/80">
          {t(status)}
        </p>
      )}
      {(status === 'idle' || hasFailed) && (
        <Button
          shape="pill"
          size="sm"
          className="h-auto min-h-10 max-w-full py-2 whitespace-normal"
          onClick={() => void camera.start()}
        >
          {t('allow')}
        </Button>
      )}
    </div>
  )
}

/**
 * The number is also the key of its span, so each count mounts a new element and fades in again; a
 * lasting element would fade in once.
 */
export function CountdownOverlay({ session: { take, hasPrompter } }: OverlayProps) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'record' })
  // Compared with undefined, so that a count of 0 would still show.
  if (take.countdown === undefined) return null
  return (
    <div className="pointer-events-none absolute inset-0 flex flex-col items-center justify-center gap-3 bg-black/50">
      <motion.span
        key={take.countdown}
        initial={{ opacity: 0 }}
        animate={{ opacity: 1 }}
        className="text-[120px] leading-none font-bold tabular-nums"
      >
        {take.countdown}
      </motion.span>
      <StatusPill>{t(hasPrompter ? 'read_top' : 'look_at_lens')}</StatusPill>
    </div>
  )
}

export function StatusPill({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <p
      role="status"
      className={cn(
        'w-fit rounded-panel bg-black/70 px-3 py-1.5 text-center text-caption font-medium text-balance text-white',
        className,
      )}
    >
      {children}
    </p>
  )
}

export function LimitPill({ session, text }: OverlayProps & { text?: string | null }) {
  const { t } = useTranslation('proposal_studio')
  if (!session.take.isAtLimit) return null
  // Rounds up, so 90 000 ms is announced as 2 minutes.
  const minutes = Math.ceil(session.maxDurationMs / 60_000)
  // An empty `text` still replaces the standard sentence; null and undefined do not.
  return <StatusPill>{text ?? t('record.limit_reached', { minutes })}</StatusPill>
}
