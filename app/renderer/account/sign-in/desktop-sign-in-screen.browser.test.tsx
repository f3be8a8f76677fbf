/*
 * Runs the sign-in screen in a real browser page with a fake domain, Google bridge and hand-off
 * channel. `show` mounts the screen on a memory router and leaves two handles behind:
 * `sendHandoff` delivers a code and `answerGoogle` settles the running Google attempt. The tests
 * click, answer through those handles, then check the words on screen and the grants that reached
 * the backend fake. Reaching the `/home` heading stands for a finished sign-in.
 */
import type { DesktopGoogleSignInResult } from '@kavrix/desktop-bridge'
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { createMemoryRouter } from 'react-router'
import { RouterProvider } from 'react-router/dom'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { type Domain, DomainProvider } from '../../foundation/api/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { mount } from '../../testing/mount.tsx'
import { DesktopSignInScreen } from './desktop-sign-in-screen.tsx'

type Grant = { token: string; grantType?: string; clientId?: string }

/**
 * Holds the refused grants too, because the fake records a grant before it decides whether to
 * throw.
 */
let grants: Grant[]
let isSessionRefused: boolean
let sendHandoff: (code: string) => void
/**
 * Set when `signIn` is called, so a test has to click the Google button before it answers.
 */
let answerGoogle: (result: DesktopGoogleSignInResult) => void

const domain = {
  getSessionContext: () => ({
    createSocialSession: async (grant: Grant) => {
      grants.push(grant)
      if (isSessionRefused) throw new Error('refused')
      return { t: 't', accessToken: 'a', refreshToken: 'r' }
    },
  }),
  getUsersContext: () => ({ me: async () => null }),
} as unknown as Domain

/**
 * Without options Google is unavailable and the browser opens at once, which makes the browser
 * button the main one.
 */
function show({ hasGoogle = false, openSignInPage = async () => {} } = {}): void {
  const google = {
    isAvailable: () => hasGoogle,
    signIn: () => new Promise<DesktopGoogleSignInResult>((resolve) => (answerGoogle = resolve)),
    // Settles the pending `signIn` promise as cancelled, because the hook leaves its waiting phase
    // through that result and not through `cancel` itself.
    cancel: async () =>
      answerGoogle({ kind: 'failed', failure: { code: 'cancelled', message: '' } }),
  }
  // Keeps the listener of the latest subscription; a code sent later goes straight to the hook's
  // handler.
  const onHandoff = (listener: (code: string) => void) => {
    sendHandoff = listener
    return () => {}
  }
  const router = createMemoryRouter(
    [
      {
        path: '/sign-in',
        element: <DesktopSignInScreen {...{ google, openSignInPage, onHandoff }} />,
      },
      { path: '/home', element: <h1>Signed in</h1> },
    ],
    { initialEntries: ['/sign-in'] },
  )
  mount(
    <QueryClientProvider client={new QueryClient()}>
      <DomainProvider domain={domain}>
        <SessionProvider initialSession={null} initialUser={null}>
          <RouterProvider router={router} />
        </SessionProvider>
      </DomainProvider>
    </QueryClientProvider>,
  )
}

const button = (name: string) => page.getByRole('button', { name, exact: true })
const text = (words: string) => page.getByText(words, { exact: true })

// Both are module variables, so a refusal or a grant from one test would otherwise leak into the
// next.
beforeEach(() => {
  grants = []
  isSessionRefused = false
})

test('a hand-off code from the browser signs in', async () => {
  show()
  await button('Sign in with the browser').click()
  await expect.element(text('Finish signing in in your browser…')).toBeVisible()
  await expect.element(button('Open the browser again')).toBeEnabled()
  sendHandoff('one-time')
  await expect.element(page.getByRole('heading', { name: 'Signed in' })).toBeVisible()
  // A hand-off grant carries no client id, unlike the Google one.
  expect(grants).toEqual([{ token: 'one-time', grantType: 'MEDIA_HANDOFF' }])
})

test('a refused code and a browser that does not open leave a way to try again', async () => {
  isSessionRefused = true
  show({ openSignInPage: () => Promise.reject(new Error('no browser')) })
  await button('Sign in with the browser').click()
  await expect.element(text("We couldn't open your browser. Try again.")).toBeVisible()
  // The code arrives although the browser failed to open: the subscription does not depend on the
  // status, and its own failure replaces the earlier message.
  sendHandoff('used')
  const refusal = text("We couldn't finish signing you in. Try again from the browser.")
  await expect.element(refusal).toBeVisible()
  await expect.element(button('Sign in with the browser')).toBeEnabled()
})

test('Google signs in, can be cancelled without a word, and says what went wrong', async () => {
  show({ hasGoogle: true })
  await expect.element(button('Sign in on the web instead')).toBeVisible()

  await button('Continue with Google').click()
  await button('Cancel').click()
  // Back to the first button with no alert, since a cancelled attempt returns to idle.
  await expect.element(button('Continue with Google')).toBeVisible()

  await button('Continue with Google').click()
  // The code chooses the text on screen; the message goes to the log.
  answerGoogle({ kind: 'failed', failure: { code: 'timeout', message: 'late' } })
  await expect.element(text('The sign-in took too long. Please try again.')).toBeVisible()

  isSessionRefused = true
  await button('Continue with Google').click()
  answerGoogle({ kind: 'signed-in', idToken: 'identity', clientId: 'client' })
  const refusal = text('We could not sign you in with that Google account. Please try again.')
  await expect.element(refusal).toBeVisible()

  isSessionRefused = false
  await button('Continue with Google').click()
  answerGoogle({ kind: 'signed-in', idToken: 'identity', clientId: 'client' })
  await expect.element(page.getByRole('heading', { name: 'Signed in' })).toBeVisible()
  // The last entry is checked because the refused attempt just before recorded the same grant,
  // which makes two by now.
  expect(grants.at(-1)).toEqual({
    token: 'identity',
    grantType: 'AUTHORIZATION_CODE',
    clientId: 'client',
  })
})

test('a Google attempt left open cannot replace the account that signed in another way', async () => {
  show({ hasGoogle: true })
  await button('Continue with Google').click()
  // Signing in by code navigates away and unmounts the screen while the Google attempt is still
  // waiting.
  sendHandoff('one-time')
  await expect.element(page.getByRole('heading', { name: 'Signed in' })).toBeVisible()

  answerGoogle({ kind: 'signed-in', idToken: 'somebody else', clientId: 'client' })
  // Gives a wrongly accepted answer one frame to reach the fake; without the wait the check could
  // pass too early.
  await new Promise(requestAnimationFrame)
  expect(grants).toEqual([{ token: 'one-time', grantType: 'MEDIA_HANDOFF' }])
})
