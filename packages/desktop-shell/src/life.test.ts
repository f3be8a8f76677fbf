import { afterAll, beforeAll, expect, test } from 'vitest'

import { type Display, ensureDisplay } from './display/index.ts'
import type { BridgeRuntime } from './index.ts'
import { browserOf, runningProcesses } from './testing/processes.ts'
import { startTestApplication } from './testing/start-application.ts'

declare const shell: BridgeRuntime

let display: Display

beforeAll(async () => {
  display = await ensureDisplay()
})

afterAll(() => display[Symbol.asyncDispose]())

const start = (options: { userDataFolder?: string; args?: string[] } = {}) =>
  startTestApplication({ display, ...options })

const groupOf = (id: unknown) => runningProcesses().filter(({ group }) => group === id)

test('a second start hands its arguments over and ends', async () => {
  const deepLink = 'example://auth?code=1'
  await using first = await start({ args: [deepLink] })
  expect(await first.reported('started')).toContain(deepLink)
  // Even while the first one is still opening its window.
  const { userDataFolder } = first
  const second = await start({ userDataFolder, args: ['example://auth?code=2 "quoted"'] })
  expect(await second.ended).toBe(0)
  expect(await first.reported('second-instance')).toContain('example://auth?code=2 "quoted"')
  await first.reported('loaded')
})

test('a start while the last instance is on its way out becomes the next instance', async () => {
  await using first = await start()
  await first.reported('loaded')
  first.process.kill('SIGTERM')
  await first.reported('about-to-quit')
  await using second = await start({ userDataFolder: first.userDataFolder })
  await second.reported('loaded')
  expect(await first.ended).toBe(0)
})

test('a page that refuses to unload is asked about, and nothing waits meanwhile', async () => {
  await using application = await start()
  const page = await application.openPage()
  await page.evaluate("addEventListener('beforeunload', (event) => event.preventDefault())")
  // Pages may refuse only after the person has used them.
  await page.mouse.click(20, 20)

  application.process.kill('SIGTERM')
  await application.reported('unload-refused')
  // The page answers the question itself, so neither side can be waiting for it.
  await page.evaluate(() => shell.invoke('answer-question', false))
  await application.reported('quit-refused')

  await page.evaluate("void (location.href = 'https://outside.test/')")
  expect(await application.reported('navigation')).toMatchObject({ url: 'https://outside.test/' })

  await page.evaluate(() => shell.invoke('hold-quit'))
  application.process.kill('SIGINT')
  await application.reported('unload-refused')
  page.evaluate(() => shell.invoke('answer-question', true)).catch(() => {})
  // The window has gone by then, and a held quit is asked for again.
  expect(await application.reported('about-to-quit')).toBe(0)
  expect(await application.reported('about-to-quit')).toBe(0)
  expect(await application.ended).toBe(0)
})

test('closing the last window keeps what the page has stored', async () => {
  await using first = await start()
  const page = await first.openPage()
  await page.evaluate("localStorage.setItem('kept', 'yes')")
  // The page may be gone before the key is up again.
  page.keyboard.press('Control+w').catch(() => {})
  expect(await first.ended).toBe(0)
  await using second = await start({ userDataFolder: first.userDataFolder })
  expect(await (await second.openPage()).evaluate("localStorage.getItem('kept')")).toBe('yes')
})

test('an application that is killed keeps what its page has just stored', async () => {
  await using first = await start()
  await (await first.openPage()).evaluate("localStorage.setItem('kept', 'yes')")
  first.process.kill('SIGKILL')
  await using second = await start({ userDataFolder: first.userDataFolder })
  expect(await (await second.openPage()).evaluate("localStorage.getItem('kept')")).toBe('yes')
})

test('a page that has crashed loads again, but not for ever, and counts as loading until then', async () => {
  await using application = await start()
  const crash = async () => {
    const page = await application.openPage()
    expect(await page.evaluate(() => shell.invoke('echo', 1))).toEqual([1])
    const session = await page.context().newCDPSession(page)
    const crashed = page.waitForEvent('crash')
    session.send('Page.crash').catch(() => {})
    await crashed
    return session
  }
  await crash()
  const session = await crash()
  await application.reported('repeated-crash')
  const { userDataFolder } = application
  expect(await (await start({ userDataFolder })).ended).toBe(0)
  expect(await application.reported('is-loading')).toBe(true)
  await session.send('Page.navigate', { url: 'http://example.localhost/' })
  await application.reported('loaded')
})

test.each(['application', 'browser'])('a killed %s leaves nothing running', async (side) => {
  await using application = await start()
  const page = await application.openPage()
  const child = await page.evaluate(() => shell.invoke('start-child'))
  expect(groupOf(child)).toHaveLength(2)
  if (side === 'application') application.process.kill('SIGKILL')
  else process.kill(browserOf(application.userDataFolder)!.id, 'SIGKILL')
  await application.ended
  const isLeft = ({ group, command }: { group: number; command: string }): boolean =>
    group === child || command.includes(application.userDataFolder)
  await expect.poll(() => runningProcesses().filter(isLeft), { timeout: 20_000 }).toEqual([])
})
