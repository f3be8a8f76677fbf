/*
 * Follows the update state of the desktop application and decides whether it blocks. The hook
 * subscribes before it asks for the current state, so no change is missed in between.
 */
import type { DesktopAppUpdate, DesktopUpdatesBridge } from '@kavrix/desktop-bridge'
import { useEffect, useState } from 'react'

import { domainLogger } from '../../foundation/api/index.ts'

/** The application's update state; nothing until the first answer. */
export function useDesktopUpdate(updates: DesktopUpdatesBridge): DesktopAppUpdate | undefined {
  const [state, setState] = useState<DesktopAppUpdate>()

  useEffect(() => {
    let hasNotice = false
    let isMounted = true
    const unsubscribe = updates.onChange((next) => {
      hasNotice = true
      setState(next)
    })
    updates.current().then(
      (current) => {
        // A notice that came first is newer than this answer, which must not overwrite it.
        if (isMounted && !hasNotice) setState(current)
      },
      (error: unknown) => {
        domainLogger.error('Could not read the update status; the app opens as it is', error)
        if (isMounted) setState({ stage: 'up-to-date' })
      },
    )
    return () => {
      isMounted = false
      unsubscribe()
    }
  }, [updates])
  return state
}

/** Whether the application has to wait until the update has gone on. */
export function isUpdateBlocking(state: DesktopAppUpdate | undefined): boolean {
  // Not knowing yet counts as blocking, so the application does not flash up before an update
  // screen.
  if (!state) return true
  // A download that is not installed on arrival runs in the background and blocks nothing.
  if (state.stage === 'downloading') return state.isInstalledOnArrival
  return state.stage === 'checking' || state.stage === 'installing' || state.stage === 'failed'
}
