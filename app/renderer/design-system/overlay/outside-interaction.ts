import { createContext, type RefObject, useContext, useLayoutEffect } from 'react'

/** A press or a focus outside a panel, which would close it unless it is prevented. */
export type OutsideInteraction = {
  readonly target: Element | null
  preventDefault: () => void
}

export type OutsideInteractionHandler = (interaction: OutsideInteraction) => void

export type ChangeDetails = { reason: string; event: Event; cancel: () => void }

/** Toasts and popovers float above a dialog in layers of their own: using them does not leave it. */
export const LAYERS_ABOVE_DIALOGS = '[data-sonner-toaster], [data-popover]'

export const OutsideInteractionContext = createContext<
  RefObject<OutsideInteractionHandler | undefined> | undefined
>(undefined)

/** Lets a panel decide about interactions that only its root sees. */
export function useOutsideInteraction(handler: OutsideInteractionHandler | undefined): void {
  const handlerRef = useContext(OutsideInteractionContext)
  useLayoutEffect(() => {
    if (!handlerRef) return
    handlerRef.current = handler
    return () => {
      handlerRef.current = undefined
    }
  }, [handlerRef, handler])
}

/** Whether an outside interaction leaves the panel open; its headless root is then told so. */
export function isKeptOpen(
  details: ChangeDetails,
  handler: OutsideInteractionHandler | undefined,
  { layersAbove }: { layersAbove?: string } = {},
): boolean {
  if (details.reason !== 'outside-press' && details.reason !== 'focus-out') return false
  const target = details.event.target instanceof Element ? details.event.target : null
  let isPrevented = Boolean(layersAbove && target?.closest(layersAbove))
  if (!isPrevented) {
    handler?.({
      target,
      preventDefault: () => {
        isPrevented = true
      },
    })
  }
  if (isPrevented) details.cancel()
  return isPrevented
}
