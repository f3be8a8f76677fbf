import { useEffect, useRef, useState } from 'react'

/**
 * Runs one task at a time and ignores what is asked for meanwhile. `onDone` is left out after a
 * failure, and when the caller has gone by then.
 */
export function useSingleTask() {
  const [isRunning, setRunning] = useState(false)
  const [hasFailed, setFailed] = useState(false)
  const isShown = useRef(true)
  // The second click of a double click may come before the first one is drawn.
  const isBusy = useRef(false)
  useEffect(() => {
    isShown.current = true
    return () => {
      isShown.current = false
    }
  }, [])

  const run = async (task: () => unknown, onDone?: () => void): Promise<void> => {
    if (isBusy.current) return
    isBusy.current = true
    setRunning(true)
    setFailed(false)
    try {
      await task()
      if (isShown.current) onDone?.()
    } catch {
      // The task has reported its failure; the dialog stays open for another try.
      setFailed(true)
    } finally {
      isBusy.current = false
      setRunning(false)
    }
  }
  return { isRunning, hasFailed, run }
}
