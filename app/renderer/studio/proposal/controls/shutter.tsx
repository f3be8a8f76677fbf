/*
 * Holds the shutter, which switches a take between recording and pausing, and the button that
 * deletes the last part. Neither keeps state. The shutter calls the take itself, whereas deletion
 * is left to the caller, who can ask for confirmation first.
 */
import { Trash2Icon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, IconButton } from '../../../design-system/index.ts'
import type { ProposalRecorder } from '../../capture/index.ts'

/**
 * Names what a click will do, not the state the take is in: a paused take reads as resume. Each
 * phase of a take needs an entry here.
 */
const PHASE_LABELS = {
  idle: 'start',
  countdown: 'countdown',
  recording: 'pause',
  paused: 'resume',
} as const

type ShutterProps = { take: ProposalRecorder['take']; className: string; children?: ReactNode }

/** The round button that records and pauses. */
export function Shutter({ take, className, children }: ShutterProps) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'record' })
  const { phase, countdown } = take
  // Idle and paused both lead to take.record, so that one call starts a take and also resumes it.
  // During the countdown the button is disabled. Both functions are passed bare, so they receive
  // the click event and must work without their object as this.
  const isRecording = phase === 'recording'
  const label = t(PHASE_LABELS[phase], { count: countdown ?? 0 })
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      disabled={phase === 'countdown'}
      className={cn(
        'focus-ring relative grid shrink-0 place-items-center rounded-full transition-transform enabled:cursor-pointer enabled:active:scale-95',
        className,
      )}
      onClick={isRecording ? take.pause : take.record}
    >
      {children}
      {countdown === undefined ? (
        <span
          className={cn(
            'bg-recording transition-all duration-200',
            isRecording ? 'size-[40%] rounded-medium' : 'size-[78%] rounded-[32px]',
          )}
        />
      ) : (
        <span className="text-headline-1 tabular-nums">{countdown}</span>
      )}
    </button>
  )
}

export function DeleteLastButton({ onClick }: { onClick: () => void }) {
  const { t } = useTranslation('proposal_studio')
  return (
    <IconButton
      variant="solid"
      intent="overlay"
      shape="pill"
      aria-label={t('record.parts.remove_last')}
      title={t('record.parts.remove_last')}
      onClick={onClick}
    >
      <Trash2Icon />
    </IconButton>
  )
}
