import { type ComponentProps, type CSSProperties, useLayoutEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { type ExternalToast, toast, Toaster as ToastHost } from 'sonner'

import { ProgressToast, type ProgressToastProps } from './progress-toast.tsx'
import { StatusToast, type StatusToastProps } from './status-toast.tsx'
import { letFocusPass } from './toast-focus.ts'
import { reportRoom } from './toast-room.ts'

/** As wide as the column of toasts, yet never wider than the window. */
export const toastDefaultStyle: CSSProperties = {
  width: 'min(100%, calc(100vw - 2 * var(--mobile-offset-left, 16px)))',
}

export type ToastId = string | number

export type ToastOptions = Omit<ExternalToast, 'style'>

/** Set while a host with an endless `duration` is mounted; it holds over each toast's own. */
let areToastsKept = false

/** Reports an outcome. Gives the id under which the toast can be dismissed. */
export function showToast(content: Omit<StatusToastProps, 'id'>, options?: ToastOptions): ToastId {
  const isClosable = options?.duration === Infinity && options.dismissible !== false
  return toast.custom((id) => <StatusToast {...content} id={id} isClosable={isClosable} />, {
    ...options,
    ...(areToastsKept && { duration: Infinity }),
    style: toastDefaultStyle,
  })
}

const FINISHED_TOAST_MS = 5000

/** Shows a long task's progress; a second call with the same id takes the first one's place. */
export function showProgressToast({ id, status = 'active', ...content }: ProgressToastProps): void {
  const isActive = status === 'active'
  toast.custom(() => <ProgressToast {...content} id={id} status={status} />, {
    id,
    style: toastDefaultStyle,
    duration: isActive || areToastsKept ? Infinity : FINISHED_TOAST_MS,
    dismissible: !isActive,
  })
}

/** What a timer that was set by timers waits at least. */
const NESTED_TIMER_MS = 4

const shownToastOf = (id: ToastId) => toast.getToasts().find((shown) => shown.id === id)

/** Takes a toast away unless it is shown anew in the same moment. */
export function dismissToast(id: ToastId): void {
  const dismissed = shownToastOf(id)
  // The host adds a toast from a timer, and keeps one that was dismissed before that for ever.
  setTimeout(() => {
    if (dismissed && dismissed === shownToastOf(id)) toast.dismiss(id)
  }, NESTED_TIMER_MS)
}

/** Takes away all that a person may close: it was told to somebody who has left. */
export function dismissClosableToasts(): void {
  for (const shown of toast.getToasts()) {
    if ('dismissible' in shown && shown.dismissible) dismissToast(shown.id)
  }
}

// The host's own frame is invisible: each toast draws its whole card itself.
const FRAMELESS: CSSProperties = {
  background: 'transparent',
  border: 'none',
  padding: 0,
  boxShadow: 'none',
}

function attend(host: HTMLElement | null) {
  host?.setAttribute('data-toast-host', '')
  host?.setAttribute('popover', 'manual')
  host?.showPopover()
  const endings = [letFocusPass(host), reportRoom(host)]
  return () => endings.forEach((end) => end?.())
}

export type ToasterProps = ComponentProps<typeof ToastHost>

export function Toaster({ toastOptions, style, ...rest }: ToasterProps) {
  const { t } = useTranslation('common')
  useLayoutEffect(() => {
    areToastsKept = rest.duration === Infinity
  }, [rest.duration])
  return (
    <ToastHost
      ref={attend}
      containerAriaLabel={t('accessibility.notifications')}
      toastOptions={{
        className: 'pointer-events-auto',
        ...toastOptions,
        style: { ...FRAMELESS, ...toastOptions?.style },
      }}
      style={{ zIndex: 'var(--z-index-toast)', fontFamily: 'inherit', ...style }}
      {...rest}
    />
  )
}
