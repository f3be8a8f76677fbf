import { useCallback } from 'react'

let keptTop = 0

/** Some screens draw a sidebar of their own; the list stays where it was when one follows another. */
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
