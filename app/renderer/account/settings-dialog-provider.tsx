/*
 * Gives the components below it a function that opens the settings dialog on a chosen page, and
 * also opens it when the address asks for it. Both ways set the same state, which holds the page
 * and whether the dialog is open. The dialog's code is loaded on first use, and the dialog shows
 * only at desktop width.
 */
import {
  createContext,
  lazy,
  type ReactNode,
  Suspense,
  useCallback,
  useContext,
  useEffect,
  useState,
} from 'react'
import { useSearchParams } from 'react-router'

import { useIsDesktopWidth } from '../design-system/index.ts'
import { RECONNECT_PARAM } from '../features/connections/index.ts'
import { APP_PATHS, useUnlocalizedPathname } from '../foundation/locale/index.ts'
import type { SettingsPage } from './settings-kit/index.ts'

const SETTINGS_PARAM = 'settings'

const SettingsModal = lazy(async () => ({
  default: (await import('./settings/index.ts')).SettingsModal,
}))

type OpenSettings = (page: SettingsPage) => void

const OpenSettingsContext = createContext<OpenSettings | undefined>(undefined)

export function useOpenSettings(): OpenSettings {
  const open = useContext(OpenSettingsContext)
  if (!open) throw new Error('useOpenSettings must be used within a SettingsDialogProvider')
  return open
}

export type SettingsDialogProviderProps = { connections: ReactNode; children: ReactNode }

/** The one settings dialog of the frame, however many user menus it holds. */
export function SettingsDialogProvider({ connections, children }: SettingsDialogProviderProps) {
  // Undefined until the first request, so the lazy dialog is not loaded before. Closing only
  // clears isOpen, which keeps the page and leaves the dialog mounted.
  const [asked, setAsked] = useState<{ page: SettingsPage; isOpen: boolean }>()
  // Must keep its identity: it is the context value and a dependency of the effect that reads the
  // address.
  const open = useCallback<OpenSettings>((page) => setAsked({ page, isOpen: true }), [])
  const isWide = useIsDesktopWidth()
  useOpenSettingsFromQuery(open)
  return (
    <OpenSettingsContext value={open}>
      {children}
      {asked && (
        <Suspense>
          <SettingsModal
            // Its columns have no room in a narrow window.
            open={asked.isOpen && isWide}
            onOpenChange={(isOpen) => setAsked({ ...asked, isOpen })}
            initialTab={asked.page}
            connections={connections}
          />
        </Suspense>
      )}
    </OpenSettingsContext>
  )
}

/** Narrower windows have the settings' own pages, which read the address themselves. */
function useOpenSettingsFromQuery(open: OpenSettings): void {
  const [query, setQuery] = useSearchParams()
  const isWide = useIsDesktopWidth()
  const isOnOwnPage = useUnlocalizedPathname().startsWith(APP_PATHS.settings)
  useEffect(() => {
    const isReconnecting = Boolean(query.get(RECONNECT_PARAM))
    // The query is left untouched here, so the settings' own pages can still read it.
    if (!isWide || isOnOwnPage) return
    if (!isReconnecting && query.get(SETTINGS_PARAM) !== 'account') return
    // With the parameters taken out, the rerun that follows stops at the check above, and a closed
    // dialog does not come back. Other parameters stay, and replacing the history entry keeps Back
    // from returning to the old address.
    const rest = new URLSearchParams(query)
    rest.delete(RECONNECT_PARAM)
    rest.delete(SETTINGS_PARAM)
    setQuery(rest, { replace: true, preventScrollReset: true })
    // Reconnecting wins when the address carries both parameters.
    open(isReconnecting ? 'connections' : 'account')
  }, [query, setQuery, isWide, isOnOwnPage, open])
}
