import { useEffect, useState } from 'react'

const CALLOUT_MS = 2_500

/** Draws the eye to something for a moment. */
export function useCallout() {
  const [isCalledOut, setCalledOut] = useState(false)
  useEffect(() => {
    if (!isCalledOut) return undefined
    const timer = setTimeout(() => setCalledOut(false), CALLOUT_MS)
    return () => clearTimeout(timer)
  }, [isCalledOut])
  return { isCalledOut, callOut: () => setCalledOut(true) }
}
