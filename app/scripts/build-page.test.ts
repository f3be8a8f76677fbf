/*
 * Builds the page once, serves it from a temporary folder and checks it in a real browser. Each
 * test has a context of its own, so no cookie or stored value passes to the next. Init scripts and
 * routes act only on later loads, so tests add them before `goto`. `complaints` gathers uncaught
 * errors and console errors for the tests that look at them.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import type { Browser, BrowserContext, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'

import { buildPage } from './build-page.ts'
import { BRIDGE_SCRIPT, launchPageBrowser, PATIENCE } from './testing/page-browser.ts'
import { type PageServer, servePage } from './testing/page-server.ts'

/**
 * Runs in the page before its own scripts. With these entries stored, the page opens the home
 * screen instead of asking for a sign-in.
 */
const SIGNED_IN = `for (const name of ['t', 'access_token', 'refresh_token']) {
  localStorage.setItem('kavrix.cookie.' + name, 'token')
}`

let folder: string
let server: PageServer
let browser: Browser
let context: BrowserContext
let page: Page
let complaints: string[]

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavrix-page-'))
  await buildPage(folder)
  server = await servePage(folder)
  browser = await launchPageBrowser()
})

afterAll(async () => {
  // If the set-up failed half way, the browser or the server is still undefined here, and the
  // folder must go all the same.
  await browser?.close()
  server?.close()
  await rm(folder, { recursive: true, force: true })
})

beforeEach(async () => {
  context = await browser.newContext({ baseURL: server.origin, locale: 'en-US' })
  // Nothing answers for the service here; its requests must not decide what these tests see.
  await context.route('https://**', () => {})
  page = await context.newPage()
  // Emptied, and the listeners attached, before a test navigates, so that errors of the first load
  // are caught too.
  complaints = []
  page.on('pageerror', (error) => complaints.push(error.message))
  page.on('console', (message) => {
    if (message.type() === 'error') complaints.push(message.text())
  })
})

afterEach(() => context.close())

function heading(name: string) {
  return page.getByRole('heading', { name, level: 1 })
}

test('whoever has no session signs in first, and the security policy has nothing to refuse', async () => {
  await page.addInitScript(BRIDGE_SCRIPT)
  await page.goto('/editor/p1?from=link')
  await heading('Sign in to Kavrix').waitFor()
  expect(new URL(page.url()).pathname).toBe('/sign-in')
  // Browsers log what a content security policy blocks as a console error, so an empty list shows
  // that nothing was blocked.
  expect(complaints).toEqual([])
})

test('a stored session leads home, in the language and theme of its owner', async () => {
  await page.addInitScript(`${BRIDGE_SCRIPT}; ${SIGNED_IN}
    localStorage.setItem('kavrix.cookie.locale', 'pt-BR')
    localStorage.setItem('theme', 'dark')`)
  await page.goto('/free?tab=2#top')
  // `goto` returns at the load event, while the redirect and the translated title may come later;
  // hence the polling.
  await expect.poll(() => page.title(), PATIENCE).toBe('Início | Kavrix')
  // The redirect from /free has to keep both the query and the fragment.
  expect(page.url()).toBe(`${server.origin}/home?tab=2#top`)
  expect(await page.locator('html').getAttribute('lang')).toBe('pt')
  expect(await page.locator('html').getAttribute('data-theme')).toBe('dark')
})

test.each(['/no/such/page', '/showcase/unknown'])('%s is not found', async (path) => {
  await page.addInitScript(`${BRIDGE_SCRIPT}; ${SIGNED_IN}`)
  await page.goto(path)
  await heading('Looks like this page took a day off.').waitFor()
  expect(await page.title()).toBe('Page not found | Kavrix')
  expect(await page.locator('html').getAttribute('data-theme')).toBe('light')
  await page.getByRole('link', { name: "Let's Try That Again" }).click()
  await expect.poll(() => page.title(), PATIENCE).toBe('Home | Kavrix')
})

test('a screen that fails gives way to the error page', async () => {
  // BRIDGE_SCRIPT is left out on purpose: its absence is the failure that this test needs.
  await page.addInitScript(SIGNED_IN)
  await page.goto('/home')
  await heading('Something went wrong').waitFor()
  expect(await page.title()).toBe('Something went wrong | Kavrix')
  expect(complaints.join()).toContain('[reported] DesktopBridgeMissingError')
})

test('a part of the page that does not load brings one reload, then the error page', async () => {
  await page.addInitScript(BRIDGE_SCRIPT)
  // Failures far apart each bring a reload, however slow this machine is.
  await page.clock.setFixedTime(Date.now())
  // Counts document loads only. The change to the sign-in screen within the page makes no
  // navigation request.
  let loads = 0
  page.on('request', (request) => {
    if (request.isNavigationRequest()) loads += 1
  })
  // Stands for a script file that can't be fetched; the rest of the page loads as usual.
  await page.route('**/sign-in-route*.js', (route) => route.abort())
  await page.goto('/')
  await heading('Something went wrong').waitFor()
  // The first load and a single reload. A higher number would mean that the page keeps reloading.
  expect(loads).toBe(2)
  // Lifts the block, so that the link on the error page can lead to a working screen.
  await page.unroute('**/sign-in-route*.js')
  await page.getByRole('link', { name: 'Home' }).click()
  await heading('Sign in to Kavrix').waitFor()
})

// The cookie goes before the stored choice. 'blue' is no theme, so the second case falls back to
// the stored 'system' and follows the dark system. Without either choice the theme is light, even
// on a dark system.
test.each([
  [{ cookie: 'dark', stored: 'light', system: 'light' }, 'dark'],
  [{ cookie: 'blue', stored: 'system', system: 'dark' }, 'dark'],
  [{ cookie: undefined, stored: undefined, system: 'dark' }, 'light'],
] as const)('before the page starts, %o shows the %s theme', async (choice, theme) => {
  await page.emulateMedia({ colorScheme: choice.system })
  const { cookie, stored } = choice
  if (cookie) await context.addCookies([{ name: 'theme', value: cookie, url: server.origin }])
  if (stored) await page.addInitScript(`localStorage.setItem('theme', '${stored}')`)
  await page.addInitScript(`localStorage.setItem('sidebar-collapsed', 'true')`)
  // With script files blocked, the attributes can only come from the document itself, and the
  // fallback checked at the end stays in place.
  await page.route('**/*.js', (route) => route.abort())
  await page.goto('/')
  const root = page.locator('html')
  expect(await root.getAttribute('data-theme')).toBe(theme)
  expect(await root.getAttribute('data-sidebar')).toBe('collapsed')
  expect(await page.locator('main[data-state=hydrate-fallback]').count()).toBe(1)
})
