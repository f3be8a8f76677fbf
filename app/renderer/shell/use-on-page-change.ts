import { useEffect, useEffectEvent, useRef } from 'react'
import { useLocation } from 'react-router'

/** For what stays mounted from page to page, yet belongs to the page on which it began. */
export function useOnPageChange(onChange: () => void): void {
  const { pathname } = useLocation()
  const shown = useRef(pathname)
  const report = useEffectEvent(onChange)
  useEffect(() => {
    if (shown.current !== pathname) report()
    shown.current = pathname
  }, [pathname])
}
