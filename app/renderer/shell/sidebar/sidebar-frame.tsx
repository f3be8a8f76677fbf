import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useLayoutEffect,
  useState,
} from 'react'

import { useIsDesktopWidth } from '../../design-system/index.ts'
import { Sidebar } from './sidebar.tsx'

type SidebarRequest = { variant: 'rail' | 'foldaway' }

const SidebarRequestContext = createContext<(request: SidebarRequest) => () => void>(() => () => {})

/**
 * Holds the sidebar beside the pages that ask for it. As one page follows another it stays, and with
 * it the focus, what the pointer rests on and the place in the list.
 */
export function SidebarFrame({ children }: { children: ReactNode }) {
  const isWide = useIsDesktopWidth()
  const [requests, setRequests] = useState<readonly SidebarRequest[]>([])
  const addRequest = useCallback((request: SidebarRequest) => {
    setRequests((others) => [...others, request])
    return () => setRequests((all) => all.filter((other) => other !== request))
  }, [])
  const shown = isWide ? requests.at(-1) : undefined
  return (
    <SidebarRequestContext value={addRequest}>
      <div className={shown ? 'flex h-dvh overflow-hidden' : 'contents'}>
        {shown && <Sidebar variant={shown.variant} />}
        {children}
      </div>
    </SidebarRequestContext>
  )
}

/** On wide windows the sidebar stands beside the page for as long as the caller is mounted. */
export function useSidebarBesidePage(variant: SidebarRequest['variant']): void {
  const addRequest = useContext(SidebarRequestContext)
  useLayoutEffect(() => addRequest({ variant }), [addRequest, variant])
}
