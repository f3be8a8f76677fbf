import { useEffect, useEffectEvent } from 'react'

/** Coming back from another application gives the window its focus, but changes no visibility. */
export function useWindowReturn(isEnabled: boolean, onReturn: () => void): void {
  const notify = useEffectEvent(onReturn)
  useEffect(() => {
    if (!isEnabled) return
    const listener = () => notify()
    window.addEventListener('focus', listener)
    return () => window.removeEventListener('focus', listener)
  }, [isEnabled])
}
