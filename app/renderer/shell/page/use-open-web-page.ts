/*
 * Asks the desktop app to open a web path and keeps whether the last try failed. An effect makes
 * the first try after mounting, and the returned `open` makes further ones. Failures end in the
 * log and in `hasFailed`, so callers have nothing to catch.
 */
import { useCallback, useEffect, useRef, useState } from 'react'

import { domainLogger } from '../../foundation/api/index.ts'
import { useDesktopApp } from '../../foundation/desktop-app/index.ts'

export class DesktopAppMissingError extends Error {
  override readonly name = 'DesktopAppMissingError'

  constructor(webPath: string) {
    super(`${webPath} can only be opened in the browser from the desktop app`)
  }
}

/** Opens a page of the service's website in the system browser, once by itself. */
export function useOpenWebPage(webPath: string) {
  const desktopApp = useDesktopApp()
  const [hasFailed, setFailed] = useState(false)

  const open = useCallback(async () => {
    if (!desktopApp.isDesktopApp) {
      domainLogger.error('The web page was not opened', new DesktopAppMissingError(webPath))
      setFailed(true)
      return
    }
    // Cleared before the wait, so that an old failure is gone while the new try runs.
    setFailed(false)
    try {
      await desktopApp.openWebPage(webPath)
    } catch (error) {
      domainLogger.error(`Could not open ${webPath} in the browser`, error)
      setFailed(true)
    }
  }, [desktopApp, webPath])

  // Stops a second automatic opening when the effect runs again, as in React's strict mode or when
  // `open` changes with `webPath`.
  const hasOpened = useRef(false)
  useEffect(() => {
    if (hasOpened.current) return
    hasOpened.current = true
    void open()
  }, [open])
  return { hasFailed, open }
}
