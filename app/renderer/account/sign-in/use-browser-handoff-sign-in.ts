/*
 * Keeps one status for two independent events: opening the website and receiving a code from it.
 * Opening the page does not sign anybody in; the session is created when a code arrives, whether
 * or not this screen opened the browser.
 */
import type { Subscribe } from '@kavrix/desktop-bridge'
import { useEffect, useState } from 'react'

import { domainLogger } from '../../foundation/api/index.ts'
import type { SessionValue } from '../../foundation/session/index.ts'

export type BrowserSignInStatus =
  | 'idle'
  | 'waiting-for-browser'
  | 'signing-in'
  | 'browser-failed'
  | 'handoff-failed'

type Collaborators = {
  openSignInPage: () => Promise<void>
  onHandoff: Subscribe<string>
  createSocialSession: SessionValue['createSocialSession']
  onSignedIn: () => void
}

/** Signs in with the one-time codes that the website sends back to the application. */
export function useBrowserHandoffSignIn({
  openSignInPage,
  onHandoff,
  createSocialSession,
  onSignedIn,
}: Collaborators) {
  const [status, setStatus] = useState<BrowserSignInStatus>('idle')

  // Returns the unsubscribe function from `onHandoff` as the cleanup. The callbacks given to this
  // hook should be stable, or it subscribes again on each render.
  useEffect(
    () =>
      onHandoff(async (code) => {
        setStatus('signing-in')
        try {
          await createSocialSession({ token: code, grantType: 'MEDIA_HANDOFF' })
          onSignedIn()
        } catch (error) {
          domainLogger.error('The desktop sign-in handoff was refused', error)
          setStatus('handoff-failed')
        }
      }),
    [onHandoff, createSocialSession, onSignedIn],
  )

  const openBrowser = async () => {
    // Set before the call, so a rejection can still replace it with `browser-failed`.
    setStatus('waiting-for-browser')
    try {
      await openSignInPage()
    } catch (error) {
      domainLogger.error('Could not open the browser to sign in', error)
      setStatus('browser-failed')
    }
  }

  return { status, openBrowser }
}
