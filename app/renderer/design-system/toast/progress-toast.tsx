/*
 * Draws a toast for a running job, with an icon, a title and a bar that goes away once the job
 * succeeds or fails. The caller owns the progress and the status and passes new ones in; nothing
 * is stored here. The close button tells the caller first and then dismisses the toast by its id.
 */
import { CircleCheckIcon, CircleXIcon, LoaderCircleIcon, XIcon } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'

import { IconButton } from '../button/button.tsx'
import { cn } from '../variants.ts'
import { TOAST_CARD, TOAST_DISC } from './toast-card.ts'
import { returnFocus } from './toast-focus.ts'

/**
 * The keys are also the allowed values of status.
 */
const PROGRESS_TONES = {
  active: { Icon: LoaderCircleIcon, disc: 'role-main' },
  success: { Icon: CircleCheckIcon, disc: 'role-success' },
  error: { Icon: CircleXIcon, disc: 'role-error' },
}

/**
 * The id is sonner's, used for dismissing, and is not set on the div.
 */
export type ProgressToastProps = Omit<ComponentProps<'div'>, 'title' | 'id'> & {
  id: string | number
  title: string
  statusLabel?: string
  hint?: string
  /** In percent; without it the bar only shows that work goes on. */
  progress?: number | null
  status?: keyof typeof PROGRESS_TONES
  /**
   * Called by the close button in every status, so also after success or error.
   */
  onCancel?: () => void
  cancelLabel?: string
}

export function ProgressToast({
  id,
  title,
  statusLabel,
  hint,
  progress,
  status = 'active',
  onCancel,
  cancelLabel,
  className,
  ...rest
}: ProgressToastProps) {
  const { t } = useTranslation('common')
  const { Icon, disc } = PROGRESS_TONES[status]
  return (
    <div
      ref={returnFocus}
      role="status"
      className={cn(TOAST_CARD, 'flex-nowrap pr-2', className)}
      {...rest}
    >
      <span aria-hidden className={cn(TOAST_DISC, disc)}>
        <Icon className={status === 'active' ? 'animate-spin motion-reduce:animate-none' : ''} />
      </span>
      <div className="flex min-w-0 flex-1 flex-col gap-1">
        <p className="truncate text-body-2 font-semibold">{title}</p>
        {statusLabel && (
          <p className="text-caption text-on-surface-muted tabular-nums">{statusLabel}</p>
        )}
        {status === 'active' && <ToastBar label={title} progress={progress} />}
        {status === 'active' && hint && (
          <p className="text-caption text-on-surface-muted">{hint}</p>
        )}
      </div>
      <IconButton
        aria-label={cancelLabel ?? t('close')}
        variant="ghost"
        intent="neutral"
        size="xs"
        className="size-7 min-w-7 self-start"
        onClick={() => {
          onCancel?.()
          toast.dismiss(id)
        }}
      >
        <XIcon />
      </IconButton>
    </div>
  )
}

function ToastBar({ label, progress }: { label: string; progress?: number | null }) {
  // Keeps the bar inside its track: 130 becomes 100 and -5 becomes 0. Null and a missing progress
  // both give undefined, which leaves out aria-valuenow and so marks the bar as indeterminate,
  // while a strip of two fifths slides along.
  const value = typeof progress === 'number' ? Math.min(Math.max(progress, 0), 100) : undefined
  return (
    <div
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={value}
      className="my-1 h-1 overflow-hidden rounded-full bg-outline"
    >
      <div
        className={cn(
          'h-full rounded-full bg-main transition-[width] duration-200',
          value === undefined && 'w-2/5 animate-sliding-bar motion-reduce:[animation-duration:3s]',
        )}
        style={{ width: value === undefined ? undefined : `${value}%` }}
      />
    </div>
  )
}
