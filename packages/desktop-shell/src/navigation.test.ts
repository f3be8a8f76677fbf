import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { type Display, ensureDisplay } from './display/index.ts'
import { startTestApplication, type TestApplication } from './testing/start-application.ts'

const PATIENCE = { timeout: 20_000 }

const outside = (path: string) => `https://outside.test/${path}`

let display: Display
let application: TestApplication
let page: Page

beforeAll(async () => {
  display = await ensureDisplay()
  application = await startTestApplication({ display })
  page = await application.openPage()
  await page.evaluate(`document.body.innerHTML = \`
    <a id="outside" href="https://outside.test/link">outside</a>
    <a id="blank" href="https://outside.test/blank" target="_blank">blank</a>
    <a id="mail" href="mailto:someone@outside.test">mail</a>
    <a id="redirect" href="/redirect">redirect</a>
    <a id="inside" href="/inside">inside</a>
    <button id="frame">frame</button>\`
    // A frame's window has the browser's own function, which really opens one.
    const frame = document.body.appendChild(document.createElement('iframe'))
    document.querySelector('#frame').addEventListener('click', () =>
      frame.contentWindow.open('${outside('frame')}'))`)
})

afterAll(async () => {
  await application[Symbol.asyncDispose]()
  await display[Symbol.asyncDispose]()
})

test('keeps its page when a link, a script or a redirect leads outside', async () => {
  await page.click('#mail')
  expect(await application.reported('navigation')).toMatchObject({
    url: 'mailto:someone@outside.test',
  })
  await page.click('#outside')
  expect(await application.reported('navigation')).toEqual({
    url: outside('link'),
    isRedirect: false,
  })
  await page.evaluate(`void (location.href = '${outside('script')}')`)
  expect(await application.reported('navigation')).toEqual({
    url: outside('script'),
    isRedirect: false,
  })
  await page.click('#redirect', { noWaitAfter: true })
  expect(await application.reported('navigation')).toEqual({ url: outside(''), isRedirect: true })
  expect(page.url()).toBe('http://example.localhost/')
})

test('opens no second window, whoever asks for one', async () => {
  const requests: [() => Promise<unknown>, string][] = [
    [() => page.click('#blank'), 'blank'],
    [() => page.click('#outside', { button: 'middle' }), 'link'],
    [() => page.click('#outside', { modifiers: ['Control'] }), 'link'],
    [() => page.evaluate(`window.open('${outside('script')}')`), 'script'],
    [() => page.click('#frame'), 'frame'],
  ]
  for (const [request, path] of requests) {
    await request()
    expect(await application.reported('new-window')).toBe(outside(path))
  }
  await expect.poll(() => page.context().pages().length, PATIENCE).toBe(1)
})

test('shows its window once its page is painted, and keeps its least size', async () => {
  await application.reported('ready-to-show')
  const session = await page.context().newCDPSession(page)
  const boundsOf = async () => (await session.send('Browser.getWindowForTarget')).bounds
  await expect.poll(async () => (await boundsOf()).left, PATIENCE).toBeGreaterThanOrEqual(0)
  const { windowId } = await session.send('Browser.getWindowForTarget')
  await session.send('Browser.setWindowBounds', { windowId, bounds: { width: 500, height: 700 } })
  await expect.poll(() => page.evaluate('[innerWidth, innerHeight]'), PATIENCE).toEqual([640, 700])
})

test('follows links to its own pages, and goes back no further than to the first', async () => {
  expect(await page.goBack()).toBeNull()
  await page.click('#inside')
  await page.waitForURL('http://example.localhost/inside')
})
