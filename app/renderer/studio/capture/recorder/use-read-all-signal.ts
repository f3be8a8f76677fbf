import { useEffect, useState } from 'react'

import { wordDurationMs } from '../script/index.ts'

const BREATH_MS = 600

/** True once the last word has been due for long enough to be said. */
export function useReadAllSignal(isAtLastWord: boolean, wpm: number): boolean {
  const [hasWaited, setHasWaited] = useState(false)
  useEffect(() => {
    if (!isAtLastWord) return
    const timer = setTimeout(() => setHasWaited(true), wordDurationMs(wpm) + BREATH_MS)
    return () => {
      clearTimeout(timer)
      setHasWaited(false)
    }
  }, [isAtLastWord, wpm])
  return isAtLastWord && hasWaited
}
