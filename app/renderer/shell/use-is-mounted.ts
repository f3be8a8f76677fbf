import { type RefObject, useEffect, useRef } from 'react'

/** For work that goes on when the person has left the page on which it began. */
export function useIsMounted(): RefObject<boolean> {
  const isMounted = useRef(false)
  useEffect(() => {
    isMounted.current = true
    return () => void (isMounted.current = false)
  }, [])
  return isMounted
}
