import { useCallback } from 'react'

let keptTop = 0

/** The peek is a sidebar of its own; its list stands where that of the folded one was left. */
export function useKeptScroll() {
  return useCallback((scroller: HTMLElement | null) => {
    if (!scroller) return undefined
    scroller.scrollTop = keptTop
    const keep = () => {
      keptTop = scroller.scrollTop
    }
    scroller.addEventListener('scroll', keep, { passive: true })
    return () => scroller.removeEventListener('scroll', keep)
  }, [])
}
