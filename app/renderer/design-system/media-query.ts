import { useCallback, useSyncExternalStore } from 'react'

/** Whether a media query matches; false while the page is rendered ahead of time. */
export function useMediaQuery(query: string): boolean {
  const subscribe = useCallback(
    (onChange: () => void) => {
      const list = window.matchMedia(query)
      list.addEventListener('change', onChange)
      return () => list.removeEventListener('change', onChange)
    },
    [query],
  )
  return useSyncExternalStore(
    subscribe,
    () => window.matchMedia(query).matches,
    () => false,
  )
}

export function useIsPhone(): boolean {
  return useMediaQuery('(max-width: 767px)')
}

export function useIsBelowDesktop(): boolean {
  return useMediaQuery('(max-width: 1023px)')
}

export function useIsDesktopWidth(): boolean {
  return useMediaQuery('(min-width: 1024px)')
}

export function useIsTouchDevice(): boolean {
  return useMediaQuery('(hover: none) and (pointer: coarse)')
}

const neverChanges = () => () => {}

/** False while the prerendered page is being taken over, true from then on. */
export function useIsHydrated(): boolean {
  return useSyncExternalStore(
    neverChanges,
    () => true,
    () => false,
  )
}
