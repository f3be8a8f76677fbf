/*
 * Lets the desktop app connect a network through the website and find out afterwards whether it
 * worked. start remembers the connection as it was and opens the settings page in the system
 * browser; check then fetches the user again, either when the window regains the person or on
 * request, and compares. The waiting state ties the two together: while it is null, check does
 * nothing.
 */
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import type { SocialConnection, SocialNetwork } from '../../foundation/api/index.ts'
import { useDesktopApp } from '../../foundation/desktop-app/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import type { BrowserConnection } from './connection-handle.ts'
import {
  CONNECTIONS_SETTINGS_PATH,
  gainsConnectionLevel,
  RECONNECT_PARAM,
} from './connection-rules.ts'
import { useRefreshUser } from './use-refresh-user.ts'
import { useWindowReturn } from './use-window-return.ts'

/**
 * before is the connection when the hand-over began, the baseline for judging whether anything was
 * gained.
 */
type Waiting = { before: SocialConnection | null; isUnfinished: boolean }

/** Hands the connecting over to the website in the system browser, and looks when the person is back. */
export function useBrowserReconnect(network: SocialNetwork, onConnected: () => void) {
  const { t } = useTranslation('desktop')
  const desktopApp = useDesktopApp()
  const { user } = useUser()
  const refreshUser = useRefreshUser()
  const [waiting, setWaiting] = useState<Waiting | null>(null)
  const [isChecking, setChecking] = useState(false)
  // A ref, because a state change shows up only after the next render, and two checks started
  // before that would both go ahead.
  const isCheckRunning = useRef(false)

  async function start(): Promise<void> {
    if (!desktopApp.isDesktopApp) return
    // Set before the browser opens, so the wait has already begun when the person leaves the
    // window.
    setWaiting({ before: user?.socialNetworks[network] ?? null, isUnfinished: false })
    try {
      await desktopApp.openWebPage(`${CONNECTIONS_SETTINGS_PATH}?${RECONNECT_PARAM}=${network}`)
    } catch {
      // The page never opened, so there is nothing to wait for.
      setWaiting(null)
      showToast({ status: 'error', title: t('connect_social.browser_failed') })
    }
  }

  async function check(reason: 'window-return' | 'manual'): Promise<void> {
    if (!waiting || isCheckRunning.current) return
    isCheckRunning.current = true
    setChecking(true)
    const fetched = await refreshUser().catch(() => null)
    isCheckRunning.current = false
    setChecking(false)
    // A failed fetch says nothing about the connection, so the wait goes on and can be checked
    // again.
    if (!fetched) {
      showToast({ status: 'error', title: t('connect_social.check_failed') })
    } else if (gainsConnectionLevel(waiting.before, fetched.socialNetworks[network])) {
      setWaiting(null)
      onConnected()
    } else {
      // The updater looks at the current value, so a wait cancelled during the fetch is not
      // brought back.
      setWaiting((held) => held && { ...held, isUnfinished: true })
      // Coming back to the window without a result stays quiet; the toast answers a press of the
      // button.
      if (reason === 'manual') showToast({ status: 'alert', title: t('connect_social.not_yet') })
    }
  }

  useWindowReturn(waiting !== null, () => void check('window-return'))

  const browserConnection: BrowserConnection = {
    isWaiting: waiting !== null,
    isChecking,
    isUnfinished: waiting?.isUnfinished ?? false,
    recheck: () => void check('manual'),
    // Ends the waiting here; the page in the browser is left as it is.
    cancel: () => setWaiting(null),
  }
  return { isAvailable: desktopApp.isDesktopApp, start: () => void start(), browserConnection }
}
