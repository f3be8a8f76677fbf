import { useEffect, useLayoutEffect, useRef, useState } from 'react'

import { dialogHistory } from './dialog-history.ts'

/** While open, the dialog is an entry of the browser history that a step back closes. */
export function useHistoryBackedDialog(isOpen: boolean, close: (() => void) | undefined): void {
  const latestClose = useRef(close)
  useLayoutEffect(() => {
    latestClose.current = close
  })
  // A dialog that stays open although its close was asked for gets its entry again.
  const [timesAsked, setTimesAsked] = useState(0)
  const isBacked = isOpen && close !== undefined
  useEffect(() => {
    if (!isBacked) return
    const entry = dialogHistory().register(() => {
      latestClose.current?.()
      setTimesAsked((times) => times + 1)
    })
    return () => dialogHistory().unregister(entry)
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- each refused close registers anew
  }, [isBacked, timesAsked])
}

export type DialogOpenState = {
  open?: boolean
  defaultOpen?: boolean
  onOpenChange?: (open: boolean) => void
}

/** The open flag of a dialog that its owner may control, with its place in the browser history. */
export function useDialogOpenState({
  open,
  defaultOpen = false,
  onOpenChange,
}: DialogOpenState): [boolean, (open: boolean) => void] {
  const [ownOpen, setOwnOpen] = useState(defaultOpen)
  const isControlled = open !== undefined
  const isOpen = open ?? ownOpen

  function changeOpen(next: boolean): void {
    if (!isControlled) setOwnOpen(next)
    onOpenChange?.(next)
  }

  const canClose = !isControlled || onOpenChange !== undefined
  useHistoryBackedDialog(isOpen, canClose ? () => changeOpen(false) : undefined)
  return [isOpen, changeOpen]
}
