/*
 * Draws the card of a toast that reports an outcome: icon, title, description, up to two action
 * buttons and a close button. The status chooses the looks through STATUS_TOAST_TONES, while the
 * id goes down to the buttons, which take the toast away with sonner's dismiss. Once the card
 * leaves the page, returnFocus hands back a focus that was inside its list item.
 */
import { XIcon } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'

import { Button, IconButton } from '../button/button.tsx'
import { cn } from '../variants.ts'
import { STATUS_TOAST_TONES, TOAST_CARD, TOAST_DISC, type ToastStatus } from './toast-card.ts'
import { returnFocus } from './toast-focus.ts'

export type ToastAction = { label: ReactNode; onClick: () => void }

export type StatusToastProps = Omit<ComponentProps<'div'>, 'title' | 'id'> & {
  /**
   * Needed wherever a button is drawn: sonner's dismiss without an id takes away every toast.
   */
  id?: string | number
  title: ReactNode
  description?: ReactNode
  status?: ToastStatus
  action?: ToastAction
  secondaryAction?: ToastAction
  /** For those that do not leave by themselves, unless one of their actions has to be taken. */
  isClosable?: boolean
}

export function StatusToast({
  id,
  title,
  description,
  status = 'neutral',
  action,
  secondaryAction,
  isClosable,
  className,
  ...rest
}: StatusToastProps) {
  // Neutral and surface have no Icon, so their cards start with the text instead of an empty disc.
  const { tone, Icon, disc, actionIntent } = STATUS_TOAST_TONES[status]
  return (
    <div
      ref={returnFocus}
      data-tone={tone}
      className={cn(TOAST_CARD, 'relative', className)}
      {...rest}
    >
      {Icon && (
        <span aria-hidden className={cn(TOAST_DISC, disc)}>
          <Icon />
        </span>
      )}
      <div className="flex min-h-8 min-w-48 flex-1 flex-col justify-center text-body-2 wrap-break-word">
        <p className={cn('font-semibold', isClosable && 'pr-5')}>{title}</p>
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
      {isClosable && <CloseToastButton toastId={id} />}
    </div>
  )
}

function CloseToastButton({ toastId }: { toastId?: string | number }) {
  const { t } = useTranslation('common')
  return (
    <IconButton
      aria-label={t('accessibility.dismiss_notification')}
      variant="ghost"
      intent="neutral"
      size="xs"
      className="absolute top-2 right-2 size-7 min-w-7"
      onClick={() => toast.dismiss(toastId)}
    >
      <XIcon />
    </IconButton>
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
    // Runs before the dismissal, so that showUndoToast has settled its undo by the time onDismiss
    // would commit. If it throws, the toast stays; a promise it returns is not waited for.
    action.onClick()
    toast.dismiss(toastId)
  }
  return (
    <Button size="sm" variant="ghost" intent={intent} onClick={runAndDismiss}>
      {action.label}
    </Button>
  )
}
