/** Where the focus was before it went to the toasts. */
let origin: HTMLElement | null = null

/**
 * A `ref` for the host of the toasts. The host would hand the focus back whenever it leaves a
 * toast, so that Tab never got past one; it does so only for a focus that it has seen come.
 */
export function letFocusPass(host: HTMLElement | null): (() => void) | undefined {
  if (!host) return undefined
  const hideFromHost = (event: FocusEvent) => {
    event.stopPropagation()
    const from = event.relatedTarget as HTMLElement | null
    if (!host.contains(from)) origin = from
  }
  // The page behind a dialog is out of reach, from a toast as well.
  const returnToDialog = ({ relatedTarget: next }: FocusEvent) => {
    const dialog = origin?.closest('[role=dialog], [role=alertdialog]')
    const isLeaving = next instanceof Element && !host.contains(next)
    if (dialog && isLeaving && !dialog.contains(next)) origin?.focus({ preventScroll: true })
  }
  host.addEventListener('focusin', hideFromHost)
  host.addEventListener('focusout', returnToDialog)
  return () => {
    host.removeEventListener('focusin', hideFromHost)
    host.removeEventListener('focusout', returnToDialog)
  }
}

/** A `ref` for a toast's card: a focus that would go with the toast returns to where it was. */
export function returnFocus(card: HTMLElement | null): (() => void) | undefined {
  return () => {
    if (!card?.closest('li')?.contains(document.activeElement)) return
    // Focused during React's own work, the element would not learn of it.
    queueMicrotask(() => origin?.focus({ preventScroll: true }))
  }
}
