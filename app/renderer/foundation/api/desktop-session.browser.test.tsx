/*
 * Checks in a real browser how the desktop application finds its session, languages and bridge,
 * and how React screens reach their domain. Storage and bridge are globals of the page, so they
 * are cleared around each test. Separate domains meet in `localStorage`, which is why one can read
 * what another stored.
 */
import type { DesktopBridge } from '@kavrix/desktop-bridge'
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { openWebPage, requireDesktopBridge } from '../desktop/index.ts'
import {
  createDesktopDomain,
  createDomain,
  desktopPreferredLocales,
  type Domain,
  DomainProvider,
  isDesktopSignedIn,
  readDesktopSession,
  useDomain,
} from './index.ts'

const SESSION = { t: 't1', accessToken: 'access1', refreshToken: 'refresh1' }
/**
 * Partial, so that a test can put in place just the part of the bridge it needs.
 */
const bridgeHolder = window as { kavrixDesktop?: Partial<DesktopBridge> }

beforeEach(() => localStorage.clear())
afterEach(() => {
  delete bridgeHolder.kavrixDesktop
})

test('the stored session is whole or none', () => {
  const { cookie, getSessionContext } = createDesktopDomain()
  getSessionContext().create(SESSION)
  expect(isDesktopSignedIn()).toBe(true)
  // One of the three parts is gone, so the rest no longer counts as a session.
  cookie.remove('refresh_token')
  expect(isDesktopSignedIn()).toBe(false)
})

test('the page is the desktop application when the bridge is there', async () => {
  expect(readDesktopSession()).toBeNull()
  expect(desktopPreferredLocales()).toBeNull()
  // Passed uncalled: `toThrow` has to make the call itself to catch the error.
  expect(requireDesktopBridge).toThrow(
    'The Kavrix desktop bridge is not available outside the desktop app',
  )
  await expect(openWebPage('/download')).rejects.toThrow()

  const openPage = vi.fn(async () => {})
  // From here on the page counts as the desktop application, so the same functions that gave null
  // now answer.
  bridgeHolder.kavrixDesktop = { shell: { openWebPage: openPage } }
  const domain = createDesktopDomain()
  domain.getSessionContext().create(SESSION)
  domain.getLocaleContext().persistLocale({ locale: 'es' })

  expect(readDesktopSession()?.session).toEqual(SESSION)
  expect(desktopPreferredLocales()).toEqual(['es', ...navigator.languages])
  await openWebPage('/download')
  expect(openPage).toHaveBeenCalledWith('/download')
})

test('screens find the domain of their provider, and say so without one', async () => {
  const domain = createDomain()
  const seen: (Domain | unknown)[] = []
  function Screen() {
    seen.push(useDomain().domain)
    return null
  }
  // An error thrown while rendering does not reach the caller of `render`; this callback collects
  // it.
  const root = createRoot(document.createElement('div'), {
    onUncaughtError: (error) => seen.push(error),
  })
  root.render(
    <DomainProvider domain={domain}>
      <Screen />
    </DomainProvider>,
  )
  // React renders later than `render` returns, hence the waiting.
  await vi.waitFor(() => expect(seen).toContain(domain), 10_000)
  // Without the provider the screen mounts anew and finds the empty default of the context.
  root.render(<Screen />)
  const failure = new Error('useDomain must be used within a DomainProvider')
  // Compares by content, since the thrown error is another object than `failure`.
  await vi.waitFor(() => expect(seen).toContainEqual(failure), 10_000)
})
