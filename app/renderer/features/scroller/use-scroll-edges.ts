import { useCallback, useLayoutEffect, useRef, useState } from 'react'

// Fractions of a pixel remain at both ends of a scaled page.
const TOLERANCE_PX = 2

/** Whether an element can scroll further towards its start and its end. Give a new key with new content. */
export function useScrollEdges(changeKey: unknown) {
  const ref = useRef<HTMLElement>(null)
  const [edges, setEdges] = useState({ canScrollStart: false, canScrollEnd: false })
  const measure = useCallback(() => {
    if (!ref.current) return
    const { scrollLeft, scrollWidth, clientWidth } = ref.current
    setEdges({
      canScrollStart: scrollLeft > TOLERANCE_PX,
      canScrollEnd: scrollLeft < scrollWidth - clientWidth - TOLERANCE_PX,
    })
  }, [])

  useLayoutEffect(() => {
    measure()
    if (!ref.current) return
    const observer = new ResizeObserver(measure)
    observer.observe(ref.current)
    return () => observer.disconnect()
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- the key stands for the content
  }, [measure, changeKey])
  return { ref, ...edges, onScroll: measure }
}
