/*
 * Connects YouTube from the desktop app with a consent run outside the page, then completes it on
 * the service. authorize waits for the consent and passes an authorized result to the completion
 * mutation, which connects and refreshes the user before reporting success. If either step turns
 * out not to be configured, the browser hand-over starts instead. A count of running consents
 * decides whether the waiting notice shows and whether leaving the screen has something to cancel.
 */
import type { DesktopGoogleAuthorizationResult } from '@kavrix/desktop-bridge'
import { useMutation } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import { DesktopYoutubeConnectError, domainLogger, useDomain } from '../../foundation/api/index.ts'
import { type GoogleAuthorization, useDesktopApp } from '../../foundation/desktop-app/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import { YOUTUBE_SCOPES } from './authorization-pages.ts'
import type { BrowserConnection, SocialConnectionHandle } from './connection-handle.ts'
import { useConnectionErrorToast } from './use-connection-error-toast.ts'
import { useRefreshUser } from './use-refresh-user.ts'

const YOUTUBE_DESKTOP_AUTHORIZATION = {
  scopes: YOUTUBE_SCOPES,
  offline: true,
  prompt: 'consent',
} as const

/**
 * Keyed by failure code. 'cancelled' and 'not-configured' have no text because authorize deals
 * with them before looking here.
 */
const FAILURE_TEXTS = {
  timeout: 'connect_social.google_failed.timeout',
  'state-mismatch': 'connect_social.google_failed.state_mismatch',
  'google-refused': 'connect_social.google_failed.google_refused',
  network: 'connect_social.google_failed.network',
} as const

type Authorized = Extract<DesktopGoogleAuthorizationResult, { kind: 'authorized' }>
type HandOver = { start: () => void; browserConnection: BrowserConnection }

/**
 * Does nothing without a bridge, and a cancel that fails is logged without telling the person.
 */
function cancelConsent(google: GoogleAuthorization | null): void {
  google?.cancel().catch((error: unknown) => {
    domainLogger.error('Could not cancel the native YouTube authorization', error)
  })
}

/** Google's consent, run by the main process; without a client for it the hand-over takes its place. */
export function useDesktopYoutubeAuthorization(onConnected: () => void, handOver: HandOver) {
  const { t } = useTranslation('desktop')
  const { domain } = useDomain()
  const { user } = useUser()
  const desktopApp = useDesktopApp()
  // Null on the web, which makes isAvailable false and authorize return at once.
  const google = desktopApp.isDesktopApp ? desktopApp.googleAuthorization : null
  const refreshUser = useRefreshUser()
  const showFailure = useConnectionErrorToast()
  const [isAuthorizing, setAuthorizing] = useState(false)
  // A count rather than a flag, since two consents can overlap for a moment. It sits in a ref so
  // that running calls and the cleanup share one object.
  const consents = useRef({ running: 0 })

  // The refresh is awaited inside the mutation, so the handle stays pending until the user data is
  // up to date and onConnected runs after that.
  const completion = useMutation({
    async mutationFn(authorized: Authorized & { userId: string }) {
      await domain.getConnectionsContext().connectYoutubeFromDesktop(authorized)
      await refreshUser()
    },
    onSuccess: () => onConnected(),
    onError(error) {
      // The service can report a missing setup even after the consent went through, and the
      // browser way then takes over without an error toast.
      if (error instanceof DesktopYoutubeConnectError && error.code === 'not-configured')
        handOver.start()
      else showFailure(error)
    },
  })

  useEffect(() => {
    // The object is captured once but its count is read in the cleanup, so consents started after
    // this effect ran are seen as well.
    const own = consents.current
    return () => {
      if (own.running > 0) cancelConsent(google)
    }
  }, [google])

  async function authorize(): Promise<void> {
    if (!user || !google) return
    consents.current.running += 1
    setAuthorizing(true)
    // A rejected call becomes null, which is treated below as a network failure.
    const result = await google.authorize(YOUTUBE_DESKTOP_AUTHORIZATION).catch(() => null)
    // A second press cancels the first consent, whose end must not take the notice away.
    consents.current.running -= 1
    // With two presses the count goes 1, 2, then back to 1 when the first consent ends, so the
    // notice stays until the second brings it to 0.
    setAuthorizing(consents.current.running > 0)
    if (result?.kind === 'authorized') return completion.mutate({ ...result, userId: user.id })
    const code = result?.failure.code ?? 'network'
    // A cancelled consent falls through both branches and shows nothing.
    if (code === 'not-configured') handOver.start()
    else if (code !== 'cancelled') showToast({ status: 'error', title: t(FAILURE_TEXTS[code]) })
  }

  // While a consent runs, the notice has no recheck, because the result arrives by itself. At
  // other times the hand-over's state is passed on, so a fallback to the browser shows its own
  // waiting.
  const connection: SocialConnectionHandle = {
    connect: () => void authorize(),
    isPending: completion.isPending,
    isError: completion.isError,
    browserConnection: isAuthorizing
      ? {
          isWaiting: true,
          isChecking: false,
          isUnfinished: false,
          // This just asks for the cancel; the notice goes away once the pending authorize call
          // settles.
          cancel: () => cancelConsent(google),
        }
      : handOver.browserConnection,
  }
  return { isAvailable: google?.isAvailable() ?? false, connection }
}
