import { useEffect } from 'react'

/** Closes a panel as soon as it has nothing to work on. */
export function useCloseWithout(target: unknown, onClose: () => void): void {
  const hasTarget = target !== undefined
  useEffect(() => {
    if (!hasTarget) onClose()
  }, [hasTarget, onClose])
}
