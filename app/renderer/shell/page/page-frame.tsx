import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useLayoutEffect,
  useState,
} from 'react'

import { useIsDesktopWidth } from '../../design-system/index.ts'
import { Sidebar } from '../sidebar/index.ts'

const SidebarRequestContext = createContext<() => () => void>(() => () => {})

/**
 * Holds the sidebar beside the pages that ask for it. As one page follows another it stays, and with
 * it the focus, what the pointer rests on and the place in the list.
 */
export function PageFrame({ children }: { children: ReactNode }) {
  const isWide = useIsDesktopWidth()
  const [requests, setRequests] = useState(0)
  const requestSidebar = useCallback(() => {
    setRequests((count) => count + 1)
    return () => setRequests((count) => count - 1)
  }, [])
  const hasSidebar = isWide && requests > 0
  return (
    <SidebarRequestContext value={requestSidebar}>
      <div className={hasSidebar ? 'flex h-dvh overflow-hidden' : 'contents'}>
        {hasSidebar && <Sidebar />}
        {children}
      </div>
    </SidebarRequestContext>
  )
}

/** On wide windows the sidebar stands beside the page for as long as the caller is mounted. */
export function useSidebarBesidePage(): void {
  const requestSidebar = useContext(SidebarRequestContext)
  useLayoutEffect(requestSidebar, [requestSidebar])
}
