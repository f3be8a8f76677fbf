import { useEffect, useEffectEvent } from 'react'

const LEAVING_EVENTS = ['beforeunload', 'pagehide', 'popstate']

/** Closing the window or going back takes no focus from a field, so its text would be lost. */
export function useBeforeLeaving(keepTypedText: () => void): void {
  const keep = useEffectEvent(keepTypedText)
  useEffect(() => {
    const listening = new AbortController()
    // Capturing runs before the listeners that write the draft and ask about leaving.
    const options = { capture: true, signal: listening.signal }
    for (const type of LEAVING_EVENTS) window.addEventListener(type, () => keep(), options)
    return () => listening.abort()
  }, [])
}
