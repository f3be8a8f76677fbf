import { execFileSync, spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import { type AddressInfo, createServer as createSocketServer } from 'node:net'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'

import { type Display, ensureDisplay } from '@kavrix/desktop-shell'
import { type Browser, chromium, type Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'

import { buildDesktopApplication } from '../app/scripts/build.ts'

const PLACEHOLDER_PAGE = `<!doctype html>
<title>Kavrix</title>
<link rel="icon" href="data:,">
<script>window.hasRunInlineScript = true</script>
<script src="/codes.js"></script>`

const COLLECT_CODES = `window.codes = []
kavrixDesktop.auth.onHandoff((code) => window.codes.push(code))`

const INJECT_SCRIPT = `
  const script = document.createElement('script')
  script.textContent = 'window.isInjected = true'
  document.head.append(script)`

let folder: string
let display: Display
let environment: NodeJS.ProcessEnv
/** What the outside servers answer by path. */
const served = new Map<string, string | Buffer>([['/token', '{"id_token":"identity"}']])
const server = createServer(({ url = '' }, response) => response.end(served.get(url)))
let address: string
const stops: (() => Promise<unknown>)[] = []

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavrix-application-'))
  display = await ensureDisplay()
  await Promise.all(['renderer', 'programs', 'home'].map((name) => mkdir(join(folder, name))))
  await writeFile(join(folder, 'renderer/index.html'), PLACEHOLDER_PAGE)
  await writeFile(join(folder, 'renderer/codes.js'), COLLECT_CODES)
  // Takes the place of the person's browser: it only notes the address.
  const opener = join(folder, 'programs/xdg-open')
  await writeFile(opener, `#!/bin/sh\nprintf %s "$1" > "${folder}/opened"\n`, { mode: 0o755 })

  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  await buildDesktopApplication(
    {
      GOOGLE_DESKTOP_CLIENT_ID: 'client',
      GOOGLE_DESKTOP_CLIENT_SECRET: 'secret',
      GOOGLE_TOKEN_URL: `${address}/token`,
    },
    join(folder, 'dist'),
  )
  environment = {
    PATH: [join(folder, 'programs'), process.env.PATH].join(delimiter),
    HOME: join(folder, 'home'),
    DISPLAY: display.display,
  }
})

afterEach(async () => {
  for (const stop of stops.splice(0).toReversed()) await stop()
})

afterAll(async () => {
  server.close()
  await display[Symbol.asyncDispose]()
  await rm(folder, { recursive: true, force: true, maxRetries: 10 })
})

const freePort = async (): Promise<number> => {
  const server = createSocketServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  server.close()
  await once(server, 'close')
  return port
}

const startProcess = (args: readonly string[]) => {
  const child = spawn(process.execPath, args, { env: environment })
  const output: string[] = []
  child.stderr.on('data', (text) => output.push(String(text)))
  const ended = once(child, 'close').then(([status]) => status as number | null)
  return { child, ended, output }
}

const pageOf = async (browser: Browser): Promise<Page> => {
  await expect
    .poll(() => browser.contexts()[0]?.pages()[0]?.url(), { timeout: 30_000 })
    .toBeTruthy()
  const page = browser.contexts()[0]?.pages()[0]
  if (!page) throw new Error('The application has no page')
  return page
}

const startApplication = async (...args: string[]) => {
  const port = await freePort()
  const main = join(folder, 'dist/main.js')
  const userData = `--user-data-dir=${join(folder, `data-${port}`)}`
  const application = startProcess([main, userData, `--remote-debugging-port=${port}`, ...args])
  stops.push(async () => {
    application.child.kill('SIGTERM')
    await application.ended
  })
  const connect = () => chromium.connectOverCDP(`http://127.0.0.1:${port}`)
  await expect
    .poll(
      () =>
        fetch(`http://127.0.0.1:${port}/json/version`).then(
          () => true,
          () => false,
        ),
      {
        timeout: 60_000,
      },
    )
    .toBe(true)
  const browser = await connect()
  stops.push(() => browser.close())
  const page = await pageOf(browser)
  await page.waitForFunction('window.codes')
  return { ...application, page, command: [main, userData] }
}

test('shows its page under the policy, with the bridge and nothing to complain about', async () => {
  const { page } = await startApplication()
  const complaints: string[] = []
  page.on('console', (message) => complaints.push(message.text()))
  await page.reload()
  await page.waitForFunction('window.codes')
  expect(await page.evaluate('window.hasRunInlineScript')).toBe(true)
  expect(await page.evaluate('kavrixDesktop.appVersion')).toMatch(/^\d+\.\d+\.\d+$/)
  expect(await page.evaluate('kavrixDesktop.media.list()')).toEqual([])
  expect(complaints).toEqual([])

  await page.evaluate(INJECT_SCRIPT)
  await expect.poll(() => complaints.join()).toContain('Content Security Policy')
  expect(await page.evaluate('window.isInjected')).toBeUndefined()
})

test('a sign-in link reaches the page of a starting and of a running application', async () => {
  const { page, command } = await startApplication('kavrix://auth?code=first')
  await expect.poll(() => page.evaluate('window.codes')).toEqual(['first'])
  const second = startProcess([...command, 'kavrix://auth?code=second'])
  expect(await second.ended).toBe(0)
  await expect.poll(() => page.evaluate('window.codes')).toEqual(['first', 'second'])
})

test('signs in with Google through the browser of the system', async () => {
  const { page } = await startApplication()
  const result = page.evaluate('kavrixDesktop.auth.signInWithGoogle()')
  const opened = () => readFile(join(folder, 'opened'), 'utf8').catch(() => '')
  await expect.poll(opened, { timeout: 20_000 }).toContain('redirect_uri')
  const { searchParams } = new URL(await opened())
  const answer = new URLSearchParams({ code: 'granted', state: searchParams.get('state') ?? '' })
  const callback = await fetch(`${searchParams.get('redirect_uri')}/?${answer}`)
  expect(await callback.text()).toContain('You can go back to Kavrix')
  expect(await result).toEqual({ kind: 'signed-in', idToken: 'identity', clientId: 'client' })
})

const titleOfPage = async (port: number): Promise<string | undefined> => {
  const answer = await fetch(`http://127.0.0.1:${port}/json/list`).catch(() => undefined)
  const targets = ((await answer?.json()) ?? []) as { type: string; title: string }[]
  return targets.find(({ type }) => type === 'page')?.title
}

test('puts an update in its own place while it starts, and opens again as the new version', async () => {
  const writeVersion = async (name: string, title: string): Promise<string> => {
    const version = join(folder, name)
    await mkdir(join(version, 'renderer'), { recursive: true })
    await writeFile(join(version, 'renderer/index.html'), `<title>${title}</title>`)
    await buildDesktopApplication({ UPDATE_FEED_URL: `${address}/feed` }, join(version, 'dist'))
    return version
  }
  const installed = await writeVersion('installed', 'Old version')
  const next = await writeVersion('next', 'New version')
  const archive = execFileSync('tar', ['-czf', '-', '-C', next, '.'])
  const sha256 = createHash('sha256').update(archive).digest('hex')
  const release = { url: `${address}/release`, sizeBytes: archive.length, sha256 }
  served.set('/release', archive)
  served.set('/feed', JSON.stringify({ ...release, version: '99.0.0' }))

  const port = await freePort()
  const switches = [`--user-data-dir=${join(folder, 'updated')}`, `--remote-debugging-port=${port}`]
  const application = startProcess([join(installed, 'dist/main.js'), ...switches])
  // The new version would find itself outdated again.
  application.child.once('exit', () =>
    served.set('/feed', JSON.stringify({ ...release, version: '0.0.1' })),
  )
  await expect.poll(() => titleOfPage(port), { timeout: 60_000 }).toBe('New version')
  expect(await application.ended).toBe(0)

  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
  await (await browser.newBrowserCDPSession()).send('Browser.close')
  await expect.poll(() => titleOfPage(port), { timeout: 20_000 }).toBeUndefined()
})

test('a build with an invalid address says which and ends', async () => {
  const output = join(folder, 'invalid')
  await buildDesktopApplication({ VITE_API_BASE: 'not an address' }, output)
  const application = startProcess([join(output, 'main.js')])
  expect(await application.ended).toBe(1)
  expect(application.output.join('')).toContain('apiBase')
})
