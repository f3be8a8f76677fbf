import { useCallback } from 'react'

let keptTop = 0

/** Every screen draws its own sidebar; the list stays where it was when a screen follows another. */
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
