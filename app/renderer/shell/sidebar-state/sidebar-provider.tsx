/*
 * Holds the collapsed state of the sidebar and shares it through a context. The state has two
 * parts: the person's own choice, which is stored, and temporary holds, which are not; either one
 * collapses the sidebar. The result is also written to the root element as data-sidebar, where
 * styles can read it. Changes that may animate raise a flag for a short time.
 */
import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'

import { useIsHydrated } from '../../design-system/index.ts'
import { isCollapsedIn, readStoredCollapse, storeCollapse } from './collapse-state.ts'

export type SidebarValue = {
  isCollapsed: boolean
  setIsCollapsed: (isCollapsed: boolean) => void
  toggleCollapsed: () => void
  /** Keeps the sidebar collapsed until the returned function is called. */
  holdCollapsed: () => () => void
  /** False while the page is prepared ahead of time, where no stored choice can be read. */
  hasMounted: boolean
  isTransitioning: boolean
}

const TRANSITION_MS = 200

const SidebarContext = createContext<SidebarValue | undefined>(undefined)

export function useOptionalSidebar(): SidebarValue | undefined {
  return useContext(SidebarContext)
}

export function useSidebar(): SidebarValue {
  const value = useContext(SidebarContext)
  if (!value) throw new Error('useSidebar must be used within a SidebarProvider')
  return value
}

/** A frame inside another one shares the outer frame's sidebar. */
export function SidebarProvider({ children }: { children: ReactNode }) {
  const outer = useOptionalSidebar()
  return outer ? children : <SidebarStateProvider>{children}</SidebarStateProvider>
}

function SidebarStateProvider({ children }: { children: ReactNode }) {
  const [state, setState] = useState(readStoredCollapse)
  const hasMounted = useIsHydrated()
  const [isTransitioning, startTransition] = useTransitionFlag()
  const { isOwnCollapsed } = state
  const isCollapsed = isCollapsedIn(state)

  // Writes the own choice alone, so a hold never reaches storage. It also runs on mount, which
  // stores "false" before anyone has chosen.
  useEffect(() => storeCollapse(isOwnCollapsed), [isOwnCollapsed])
  // A layout effect sets the attribute before the browser paints, so styles that depend on it
  // change together with the rendered content.
  useLayoutEffect(() => {
    document.documentElement.setAttribute('data-sidebar', isCollapsed ? 'collapsed' : 'expanded')
  }, [isCollapsed])

  const setIsCollapsed = useCallback(
    (next: boolean) => {
      if (next !== isOwnCollapsed) startTransition()
      // Expanding drops the holds, since a single one left would keep the sidebar collapsed.
      // Collapsing leaves them to their owners.
      setState(({ holds }) => ({ isOwnCollapsed: next, holds: next ? holds : [] }))
    },
    [isOwnCollapsed, startTransition],
  )

  const toggleCollapsed = useCallback(() => {
    startTransition()
    // Flips what is seen, not the stored choice. With an own choice of false and one hold the
    // sidebar counts as collapsed, so the toggle gives false with no holds, and it expands.
    setState((current) => ({ isOwnCollapsed: !isCollapsedIn(current), holds: [] }))
  }, [startTransition])

  const holdCollapsed = useCallback(() => {
    // A fresh symbol for each call lets holds overlap: releasing one leaves the others. A release
    // after a toggle has cleared the holds finds nothing to remove.
    const hold = Symbol('sidebar hold')
    startTransition()
    setState((current) => ({ ...current, holds: [...current.holds, hold] }))
    return () =>
      setState((current) => ({
        ...current,
        holds: current.holds.filter((other) => other !== hold),
      }))
  }, [startTransition])

  const value = useMemo(
    () => ({
      isCollapsed,
      setIsCollapsed,
      toggleCollapsed,
      holdCollapsed,
      hasMounted,
      isTransitioning,
    }),
    [isCollapsed, setIsCollapsed, toggleCollapsed, holdCollapsed, hasMounted, isTransitioning],
  )
  return <SidebarContext value={value}>{children}</SidebarContext>
}

/** Draws a sidebar expanded while the real one stays collapsed. */
export function ExpandedSidebarScope({ children }: { children: ReactNode }) {
  const sidebar = useSidebar()
  // Only the two flags are replaced. The functions are passed through, so a toggle inside this
  // scope acts on the real sidebar.
  const value = useMemo(
    () => ({ ...sidebar, isCollapsed: false, isTransitioning: false }),
    [sidebar],
  )
  return <SidebarContext value={value}>{children}</SidebarContext>
}

function useTransitionFlag(): [boolean, () => void] {
  const [isTransitioning, setTransitioning] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const start = useCallback(() => {
    setTransitioning(true)
    // Restarts the countdown, so after quick changes the flag falls 200 ms after the last one and
    // not in the middle of it.
    clearTimeout(timer.current)
    timer.current = setTimeout(() => setTransitioning(false), TRANSITION_MS)
  }, [])
  return [isTransitioning, start]
}
