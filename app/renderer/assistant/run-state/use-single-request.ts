import { useRef } from 'react'

/** Asks once, although the second press of a double click may come before the next render. */
export function useSingleRequest(): (ask: () => Promise<unknown>) => void {
  const isUnderWay = useRef(false)
  return (ask) => {
    if (isUnderWay.current) return
    isUnderWay.current = true
    void ask().finally(() => (isUnderWay.current = false))
  }
}
