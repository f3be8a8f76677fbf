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
import { useLocation } from 'react-router'

import { useSidebar } from './sidebar-provider.tsx'

export type SidebarPeekValue = {
  isPeeking: boolean
  keepPeek: () => void
  openPeek: () => void
  scheduleClosePeek: () => void
}

const OPEN_DELAY_MS = 250
const CLOSE_CHECK_MS = 200
// The pointer still rests where the sidebar was when it has just been collapsed.
const QUIET_AFTER_COLLAPSE_MS = 600

// Both are drawn outside the peek, yet belong to it: closing it would take them along.
const OPEN_LAYERS = '[role="menu"], [role="dialog"]'

const SidebarPeekContext = createContext<SidebarPeekValue | undefined>(undefined)

export function useSidebarPeek(): SidebarPeekValue {
  const value = useContext(SidebarPeekContext)
  if (!value) throw new Error('useSidebarPeek must be used within a SidebarPeekStateProvider')
  return value
}

/** Times the floating copy of the sidebar that hovering its expand button shows. */
export function SidebarPeekStateProvider({ children }: { children: ReactNode }) {
  const { isCollapsed } = useSidebar()
  const { key: locationKey } = useLocation()
  // The place in the navigation at which the peek was opened: it closes with the next step.
  const [openedAt, setOpenedAt] = useState<string | null>(null)
  // For good: a step back leads to the same place again.
  if (openedAt !== null && (!isCollapsed || openedAt !== locationKey)) setOpenedAt(null)
  const collapsedAt = useRef(-QUIET_AFTER_COLLAPSE_MS)
  const openTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const closeTimer = useRef<ReturnType<typeof setTimeout>>(undefined)

  const cancelTimers = useCallback(() => {
    clearTimeout(openTimer.current)
    clearTimeout(closeTimer.current)
  }, [])
  useEffect(() => cancelTimers, [cancelTimers])

  useLayoutEffect(() => {
    if (isCollapsed) collapsedAt.current = performance.now()
  }, [isCollapsed])

  const openPeek = useCallback(() => {
    cancelTimers()
    if (performance.now() - collapsedAt.current < QUIET_AFTER_COLLAPSE_MS) return
    openTimer.current = setTimeout(() => setOpenedAt(locationKey), OPEN_DELAY_MS)
  }, [cancelTimers, locationKey])

  const scheduleClosePeek = useCallback(() => {
    cancelTimers()
    const closeUnlessInUse = () => {
      if (!document.querySelector(OPEN_LAYERS)) setOpenedAt(null)
      else closeTimer.current = setTimeout(closeUnlessInUse, CLOSE_CHECK_MS)
    }
    closeTimer.current = setTimeout(closeUnlessInUse, CLOSE_CHECK_MS)
  }, [cancelTimers])

  const keepPeek = useCallback(() => clearTimeout(closeTimer.current), [])

  const isPeeking = isCollapsed && openedAt === locationKey
  const value = useMemo(
    () => ({ isPeeking, keepPeek, openPeek, scheduleClosePeek }),
    [isPeeking, keepPeek, openPeek, scheduleClosePeek],
  )
  return <SidebarPeekContext value={value}>{children}</SidebarPeekContext>
}
