/*
 * Keeps whether the search palette is open and shares it through a context. The provider owns the
 * state and the window's key listener; components below it read the state and change it through
 * useWorkspaceSearch, which throws outside the provider.
 */
import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useState,
} from 'react'

export type WorkspaceSearchValue = { isOpen: boolean; open: () => void; close: () => void }

const WorkspaceSearchContext = createContext<WorkspaceSearchValue | undefined>(undefined)

export function useWorkspaceSearch(): WorkspaceSearchValue {
  const value = useContext(WorkspaceSearchContext)
  if (!value) throw new Error('useWorkspaceSearch must be used within a WorkspaceSearchProvider')
  return value
}

/** Opens and closes the search palette, also with Ctrl+K or Cmd+K from anywhere. */
export function WorkspaceSearchProvider({ children }: { children: ReactNode }) {
  const [isOpen, setOpen] = useState(false)
  const open = useCallback(() => setOpen(true), [])
  const close = useCallback(() => setOpen(false), [])
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (!(event.metaKey || event.ctrlKey) || event.key.toLowerCase() !== 'k') return
      // Keeps the browser from acting on the same keys itself.
      event.preventDefault()
      // Works from the current state, not from the isOpen of the first render, so the listener can
      // be registered once and still toggle correctly.
      setOpen((isOpen) => !isOpen)
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [])
  const value = useMemo(() => ({ isOpen, open, close }), [isOpen, open, close])
  return <WorkspaceSearchContext value={value}>{children}</WorkspaceSearchContext>
}
