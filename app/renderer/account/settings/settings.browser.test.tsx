/*
 * Browser tests of the settings pages, the settings dialog and the welcome questions. The helper
 * show mounts content at an address for a signed-in user, with a small domain held in memory. A
 * test overrides just the call it is about, either the balance or the fetched user. The window
 * size matters, because the layouts follow it.
 */
import type { ReactNode } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { CreditBalance, Domain, Session, User } from '../../foundation/api/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { SettingsDialogProvider } from '../settings-dialog-provider.tsx'
import { WelcomeOnboarding } from '../welcome/welcome-onboarding.tsx'
import { SettingsConnectionsPage, SettingsHelpPage, SettingsIndexPage } from './index.ts'

const USER = {
  id: 'koala',
  username: 'Koala',
  email: 'koala@kavrix.test',
  preferences: { accountIntent: 'WORK', contentType: 'STREAMER' },
} as User

/**
 * Of 100 granted credits 40 are left, so (100 - 40) / 100 gives the '60% used' that a test looks
 * for. The expiry is text that cannot be read as a date.
 */
const BALANCE: CreditBalance = {
  balance: 40,
  held: 0,
  granted: 100,
  lots: [{ source: 'GIFT', credits: 40, granted: 100, expiresAt: 'no date' }],
  nextRefill: null,
}

const button = (name: string | RegExp) => page.getByRole('button', { name })

/**
 * The domain has just the methods listed here, and the cast hides this from the type checker:
 * content that calls another one fails at run time. The route's path is the address without its
 * query, so '/settings/connections?reconnect=x' is mounted at '/settings/connections'.
 */
function show(
  content: ReactNode,
  { address = '/settings', balance = async () => BALANCE, fetchMe = async () => USER } = {},
) {
  const domain = {
    getCreditsContext: () => ({ balance }),
    getUserContext: () => ({
      fetchMe,
      // Refuses changes that carry a creator type and accepts others without storing them.
      updatePreferences: async (changes: object) => {
        if ('contentType' in changes) throw new Error('Refused')
      },
    }),
  } as unknown as Domain
  return mountScreen(
    <SessionProvider initialSession={{ accessToken: 'token' } as Session} initialUser={USER}>
      {content}
    </SessionProvider>,
    domain,
    { path: address.split('?')[0], address },
  )
}

test('a phone shows the list, and the credits in a sheet without an unreadable date', async () => {
  await page.viewport(390, 800)
  show(<SettingsIndexPage />)
  await expect.element(page.getByRole('link', { name: 'Help' })).toBeVisible()
  await button(/Your credits/).click()
  const sheet = page.getByRole('dialog', { name: 'Your credits' })
  await expect.element(sheet.getByRole('meter', { name: 'Gift' })).toBeInTheDocument()
  // An unreadable date has to be left out altogether, neither printed as 'Invalid Date' nor
  // introduced by 'Expires'.
  expect(sheet.element().textContent).not.toMatch(/Invalid|Expires/)
})

test('a refused creator type falls back, and credits that failed can be asked for again', async () => {
  await page.viewport(900, 800)
  // Read at every call, so clearing it later lets the next request succeed.
  let isDown = true
  show(<SettingsIndexPage />, {
    balance: () => (isDown ? Promise.reject(new Error('No network')) : Promise.resolve(BALANCE)),
  })
  // Waits for the first request to have failed and settled before the service comes back, so that
  // the click is what asks again.
  await expect.element(button('Retry')).toHaveAttribute('aria-busy', 'false')
  isDown = false
  await button('Retry').click()
  await expect.element(page.getByText('60% used')).toBeVisible()

  await button(/Creator type/).click()
  await page.getByRole('menuitemradio', { name: 'Agency' }).click()
  await expect.element(page.getByText('We couldn’t save it. Try again.')).toBeVisible()
  // Back to the type in the session, which the refused save did not touch.
  await expect.element(button(/Creator type ?Streamer/)).toBeVisible()
})

test('one answer of the help is open at a time, whatever its topic', async () => {
  await page.viewport(600, 900)
  show(<SettingsHelpPage />)
  await button('How does Kavrix work?').click()
  await button('How do I delete my account?').click()
  await expect.element(button('How does Kavrix work?')).toHaveAttribute('aria-expanded', 'false')
})

test('a page keeps its state and the focus when the window grows and shrinks', async () => {
  // At 767 pixels the page stands alone, and at 768 the list appears beside it, so a single pixel
  // switches the layout.
  await page.viewport(767, 900)
  show(<SettingsHelpPage />)
  const question = button('How does Kavrix work?')
  const navigation = page.getByRole('navigation', { name: 'Settings' })
  await question.click()
  await page.viewport(768, 900)
  await expect.element(navigation).toBeVisible()
  await expect.element(question).toHaveAttribute('aria-expanded', 'true')
  await page.viewport(767, 900)
  await expect.element(navigation).not.toBeInTheDocument()
  await expect.element(question).toHaveAttribute('aria-expanded', 'true')
  // Focus would be lost if the button had been mounted anew, so this shows that it is still the
  // same element.
  await expect.element(question).toHaveFocus()
})

test('a wide window takes a request to reconnect home, where the dialog opens for it', async () => {
  await page.viewport(1280, 800)
  // The value holds an encoded &, which would split it into two parameters if it were written back
  // without encoding.
  const address = '/settings/connections?reconnect=you%26tube'
  const { router } = show(<SettingsConnectionsPage>{null}</SettingsConnectionsPage>, { address })
  await expect.poll(() => router.state.location.search).toBe('?reconnect=you%26tube')
  await expect.poll(() => router.state.location.pathname).toBe('/home')

  // The second half starts from a home address of its own and checks what the dialog's provider
  // does with such a request.
  const home = show(
    <SettingsDialogProvider connections={<p>The networks</p>}>{null}</SettingsDialogProvider>,
    { address: '/home?reconnect=youtube' },
  )
  await expect.element(page.getByText('The networks')).toBeVisible()
  // The dialog gives its first focus to the entry of the open page, so this also tells which page
  // was opened.
  await expect.element(button('Your connections')).toHaveFocus()
  // Once used, the request has to be gone from the address.
  await expect.poll(() => home.router.state.location.search).toBe('')
})

test('the dialog makes way while the window is too narrow for it', async () => {
  await page.viewport(1300, 800)
  show(
    <SettingsDialogProvider connections={null}>
      <p>The calendar</p>
    </SettingsDialogProvider>,
    { address: '/calendar?settings=account' },
  )
  const dialog = page.getByRole('dialog', { name: 'Settings' })
  await expect.element(dialog).toBeVisible()
  await page.viewport(420, 800)
  await expect.element(dialog).not.toBeInTheDocument()
  // Nothing is clicked in between, so the width alone has to bring the dialog back.
  await page.viewport(1300, 800)
  await expect.element(dialog).toBeVisible()
})

test('stored answers that come late do not replace the one just pressed', async () => {
  // Settled by hand, so that the stored user arrives after the first answer has been pressed.
  const stored = Promise.withResolvers<User>()
  const finished: object[] = []
  show(<WelcomeOnboarding onFinish={async (answers) => void finished.push(answers)} />, {
    fetchMe: () => stored.promise,
  })
  await button(/Personal projects/).click()
  stored.resolve(USER)
  // The stored creator type showing as pressed proves that the late answers have arrived before
  // the next click.
  await expect.element(button('Streamer')).toHaveAttribute('aria-pressed', 'true')
  await button('YouTuber').click()
  // The stored user has WORK and STREAMER, yet PERSONAL, pressed before they came, and YOUTUBER,
  // pressed after, both have to win. The single entry also shows that onFinish ran once.
  await expect
    .poll(() => finished)
    .toEqual([{ accountIntent: 'PERSONAL', contentType: 'YOUTUBER' }])
})
