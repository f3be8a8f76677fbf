/*
 * Draws the header buttons that drive the recorder, choosing them by its phase. During setup there
 * is just a start button; afterwards come the clock, delete, pause or resume, rewind and done. The
 * component keeps no state and reads everything from the recording context.
 */
import { CheckIcon, PauseIcon, PlayIcon, RewindIcon, Trash2Icon, VideoIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  type ButtonProps,
  cn,
  Tooltip,
  TooltipContent,
  TooltipTrigger,
} from '../../../design-system/index.ts'
import { formatRecordClock } from '../../../features/capture/index.ts'
import { useRecordingContext } from '../recording/index.ts'

export function RecorderControls() {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  const { rec, onClose, renderTrimModal, handleRewindClick, setShowDiscardConfirm } =
    useRecordingContext()
  // Starting and resuming share this condition: the streams must be ready and no other change
  // under way.
  const canStart = rec.streamsReady && !rec.isChanging
  if (rec.phase === 'setup') {
    return (
      <Button size="sm" disabled={!canStart} onClick={() => void rec.startRecording()}>
        <VideoIcon />
        {t('start_recording')}
      </Button>
    )
  }
  const isRecording = rec.phase === 'recording'
  // Delete and rewind act on the pending segment and are disabled without one. Delete only opens
  // the confirming dialog. One button serves both pause and resume: pausing waits just for a
  // running change, whereas resuming needs ready streams as well. Done passes onClose along,
  // leaving it to the recorder when to call it.
  return (
    <>
      <span
        role="timer"
        className="mr-1 flex h-9 w-22 items-center justify-center gap-2 rounded-full bg-wash/6 text-body-2 font-semibold tabular-nums"
      >
        <span
          className={cn(
            'size-2 rounded-full',
            isRecording ? 'bg-recording motion-safe:animate-record-pulse' : 'bg-on-surface/35',
          )}
        />
        {formatRecordClock(rec.recordingTime)}
      </span>
      <Explained by={t('delete_tooltip')}>
        <Control
          label={t('delete')}
          disabled={!rec.pendingSegment}
          onClick={() => setShowDiscardConfirm(true)}
        >
          <Trash2Icon />
        </Control>
      </Explained>
      <Control
        label={t(isRecording ? 'pause' : 'resume')}
        className="sm:min-w-30"
        disabled={isRecording ? rec.isChanging : !canStart}
        onClick={() => void (isRecording ? rec.pauseRecording() : rec.resumeRecording())}
      >
        {isRecording ? <PauseIcon /> : <PlayIcon />}
      </Control>
      {renderTrimModal && (
        <Explained by={t('rewind_tooltip')}>
          <Control label={t('rewind')} disabled={!rec.pendingSegment} onClick={handleRewindClick}>
            <RewindIcon />
          </Control>
        </Explained>
      )}
      <Control
        label={t('done')}
        variant="solid"
        intent="main"
        onClick={() => void rec.stopRecording(onClose)}
      >
        <CheckIcon />
      </Control>
    </>
  )
}

/**
 * The caller's props are spread after the defaults, so the done button can replace the tinted look
 * with a solid one. On small screens the label is hidden from view but still names the button for
 * screen readers.
 */
function Control({ label, children, ...rest }: ButtonProps & { label: string }) {
  return (
    <Button size="sm" variant="tinted" intent="basic" {...rest}>
      {children}
      <span className="max-sm:sr-only">{label}</span>
    </Button>
  )
}

/** Around the button, since the text is needed most while that is disabled. */
function Explained({ by, children }: { by: string; children: ReactNode }) {
  return (
    <Tooltip delay={300}>
      <TooltipTrigger asChild>
        <span className="flex">{children}</span>
      </TooltipTrigger>
      <TooltipContent side="bottom" className="max-w-55">
        {by}
      </TooltipContent>
    </Tooltip>
  )
}
