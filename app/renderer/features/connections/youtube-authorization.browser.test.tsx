/*
 * Plays the desktop way of connecting YouTube in a browser, with the consent and the API answered
 * by the test itself. Each case starts a connection, sees it wait, then settles the consent with
 * one result and looks for the words this must bring up, be it a toast or a button of the waiting
 * notice.
 */
import type { DesktopGoogleAuthorizationResult } from '@kavrix/desktop-bridge'
import { toast } from 'sonner'
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { createDomain, type Domain, type Session, type User } from '../../foundation/api/index.ts'
import { type DesktopApp, DesktopAppContext } from '../../foundation/desktop-app/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { ConnectionWaitingNotice, useConnectSocialNetwork } from './index.ts'

// Sonner keeps its toasts outside the React tree, so one left open could show its words to the
// next case.
afterEach(() => void toast.dismiss())

function ConnectYoutube() {
  const { connect, browserConnection } = useConnectSocialNetwork('youtube')
  if (!browserConnection.isWaiting) return <button onClick={connect}>Start</button>
  return <ConnectionWaitingNotice platform="youtube" connection={browserConnection} />
}

test.each<[DesktopGoogleAuthorizationResult, string]>([
  [
    { kind: 'authorized', code: 'c', codeVerifier: 'v', redirectUri: 'r', clientId: 'i' },
    'Account connected',
  ],
  [
    { kind: 'failed', failure: { code: 'timeout', message: '' } },
    'Connecting YouTube took too long. Please try again.',
  ],
  [{ kind: 'failed', failure: { code: 'not-configured', message: '' } }, "I've connected it"],
])('a consent that ends as %j shows "%s"', async (result, shown) => {
  const user = { id: 'u', socialNetworks: {} } as User
  // Settled by hand, so that the waiting state lasts until it has been seen.
  const consent = Promise.withResolvers<DesktopGoogleAuthorizationResult>()
  const googleAuthorization = { isAvailable: () => true, authorize: () => consent.promise }
  const desktopApp = {
    isDesktopApp: true,
    openWebPage: async () => {},
    googleAuthorization,
  } as unknown as DesktopApp
  const domain = {
    ...createDomain(),
    getConnectionsContext: () => ({ connectYoutubeFromDesktop: async () => {} }),
    getUserContext: () => ({ fetchMe: async () => user }),
  } as unknown as Domain
  mountScreen(
    <DesktopAppContext value={desktopApp}>
      <SessionProvider initialSession={{ accessToken: 'a' } as Session} initialUser={user}>
        <ConnectYoutube />
      </SessionProvider>
    </DesktopAppContext>,
    domain,
  )
  await page.getByRole('button', { name: 'Start' }).click()
  await expect.element(page.getByRole('status').getByRole('button')).toHaveTextContent('Cancel')
  consent.resolve(result)
  await expect.element(page.getByText(shown)).toBeVisible()
})
