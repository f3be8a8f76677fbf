/*
 * Runs the fallback page in a real browser with a desktop app made for the test. One test holds
 * each opening as an open promise and decides itself when it fails; the other has no desktop app
 * at all. Both look at the alert on the page and at what reached the console.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import type { Session, User } from '../../foundation/api/index.ts'
import { type DesktopApp, DesktopAppContext } from '../../foundation/desktop-app/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { createHeldLibrary } from '../testing/held-library.ts'
import { WebPageFallback } from './web-page-fallback.tsx'

const failure = page.getByText('We could not open your browser. Try again.')
const openAgain = page.getByRole('button', { name: 'Open again' })

/**
 * The desktop app is the only thing that differs between the tests; session, user, path and
 * description stay the same.
 */
function mountPage(desktopApp: DesktopApp) {
  return mountScreen(
    <DesktopAppContext value={desktopApp}>
      <SessionProvider
        initialSession={{ accessToken: 'token' } as Session}
        initialUser={{ id: 'koala' } as User}
      >
        <WebPageFallback webPath="/faqs" description="The answers are on the website." />
      </SessionProvider>
    </DesktopAppContext>,
    createHeldLibrary({}).domain,
  )
}

test('the browser opens once by itself, and each further try takes back the last failure', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  // One entry for each call, in order: `tries[0]` is the automatic opening, `tries[1]` the one
  // after the click.
  const tries: PromiseWithResolvers<void>[] = []
  const openWebPage = vi.fn(() => {
    tries.push(Promise.withResolvers())
    return tries.at(-1)!.promise
  })
  mountPage({ isDesktopApp: true, openWebPage } as unknown as DesktopApp)
  await expect.element(page.getByText('The answers are on the website.')).toBeVisible()
  // The whole list is compared, so a second automatic call found here would fail the test.
  await expect.poll(() => openWebPage.mock.calls).toEqual([['/faqs']])
  await expect.element(failure).not.toBeInTheDocument()

  tries[0]!.reject(new Error('No browser'))
  await expect.element(failure).toBeVisible()
  await openAgain.click()
  // The second promise is still pending here, which shows that the alert goes when a try begins,
  // not when it succeeds.
  await expect.element(failure).not.toBeInTheDocument()
  tries[1]!.reject(new Error('No browser'))
  await expect.element(failure).toBeVisible()
  // Two rejected tries leave exactly two log entries, each naming the path.
  expect(log.mock.calls.map(([text]) => String(text))).toEqual(
    Array(2).fill(expect.stringContaining('Could not open /faqs in the browser')),
  )
})

test('outside the desktop application the page says at once that nothing was opened', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  mountPage({ isDesktopApp: false })
  await expect.element(failure).toBeVisible()
  // The calls are flattened because the error is one argument among others, and its place in the
  // log call does not matter here.
  expect(log.mock.calls.flat()).toContainEqual(
    expect.objectContaining({
      name: 'DesktopAppMissingError',
      message: '/faqs can only be opened in the browser from the desktop app',
    }),
  )
})
