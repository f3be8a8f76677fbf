import type { ComponentProps, ReactNode } from 'react'
import { toast } from 'sonner'

import { Button } from '../button/button.tsx'
import { cn } from '../variants.ts'
import { STATUS_TOAST_TONES, TOAST_CARD, TOAST_DISC, type ToastStatus } from './toast-card.ts'

export type ToastAction = { label: ReactNode; onClick: () => void }

export type StatusToastProps = Omit<ComponentProps<'div'>, 'title' | 'id'> & {
  id?: string | number
  title: ReactNode
  description?: ReactNode
  status?: ToastStatus
  action?: ToastAction
  secondaryAction?: ToastAction
}

export function StatusToast({
  id,
  title,
  description,
  status = 'neutral',
  action,
  secondaryAction,
  className,
  ...rest
}: StatusToastProps) {
  const { tone, Icon, disc, actionIntent } = STATUS_TOAST_TONES[status]
  return (
    <div data-tone={tone} className={cn(TOAST_CARD, className)} {...rest}>
      {Icon && (
        <span aria-hidden className={cn(TOAST_DISC, disc)}>
          <Icon />
        </span>
      )}
      <div className="flex min-h-8 min-w-48 flex-1 flex-col justify-center text-body-2 wrap-break-word">
        <p className="font-semibold">{title}</p>
        {description && <p className="text-on-surface-muted">{description}</p>}
      </div>
      {(action || secondaryAction) && (
        <div className="-my-0.5 ml-auto flex gap-1">
          {secondaryAction && (
            <ToastButton toastId={id} intent="neutral" action={secondaryAction} />
          )}
          {action && <ToastButton toastId={id} intent={actionIntent} action={action} />}
        </div>
      )}
    </div>
  )
}

function ToastButton({
  toastId,
  intent,
  action,
}: {
  toastId?: string | number
  intent: ComponentProps<typeof Button>['intent']
  action: ToastAction
}) {
  function runAndDismiss(): void {
    action.onClick()
    toast.dismiss(toastId)
  }
  return (
    <Button size="sm" variant="ghost" intent={intent} onClick={runAndDismiss}>
      {action.label}
    </Button>
  )
}
