/*
 * Small pieces for the phone camera screen: an offset that clears the notch, a round icon button
 * and a badge with the recording time. They hold no state and draw only what their props say.
 */
import type { ComponentProps } from 'react'

import { cn } from '../../design-system/index.ts'
import { formatRecordClock } from '../../features/capture/index.ts'
import type { MobileRecording } from './use-mobile-recorder.ts'

export const BELOW_NOTCH = 'top-[calc(16px+env(safe-area-inset-top))]'

/**
 * `rest` is spread last, so a caller can replace the defaults, even `type`; `className` is merged
 * instead.
 */
export function RoundButton({
  label,
  className,
  ...rest
}: ComponentProps<'button'> & { label: string }) {
  return (
    <button
      type="button"
      aria-label={label}
      className={cn(
        'focus-ring pointer-events-auto grid size-11 shrink-0 place-items-center rounded-full bg-black/45 text-white ring-1 ring-white/15 transition-colors enabled:hover:bg-black/65 disabled:opacity-dim-2 [&_svg]:size-[18px]',
        className,
      )}
      {...rest}
    />
  )
}

/**
 * Hidden while the recorder counts as idle. Otherwise the clock stays visible, with a filled dot
 * while recording and a hollow one when not.
 */
export function RecBadge({ rec }: { rec: MobileRecording }) {
  if (rec.isEffectivelyIdle) return null
  return (
    <span
      role="timer"
      className="flex h-8 items-center gap-2 rounded-full bg-black/55 px-3 text-body-2 font-semibold tabular-nums"
    >
      <span
        className={cn(
          'size-2.5 rounded-full',
          rec.isRecording ? 'bg-recording' : 'border-2 border-white',
        )}
      />
      {formatRecordClock(rec.recordingTime)}
    </span>
  )
}
