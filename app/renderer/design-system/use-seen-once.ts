import { useCallback, useState } from 'react'

/** For what is costly to show: tells from when on an element has been in view. */
export function useSeenOnce(): { wasSeen: boolean; watch: (element: HTMLElement) => () => void } {
  const [wasSeen, setSeen] = useState(false)
  const watch = useCallback((element: HTMLElement) => {
    const observer = new IntersectionObserver((entries) => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) setSeen(true)
    })
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  return { wasSeen, watch }
}
