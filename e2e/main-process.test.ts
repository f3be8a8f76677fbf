/*
 * Starts bare builds of the application and checks what happens around the page: sign-in links,
 * the content policy, Google sign-in, updates and a refused configuration. One local server plays
 * the outside services and answers from the served map, which the update test changes as it goes.
 * The server has to listen before the first build, because its address is built into the
 * application. The first three tests share that application and its page, while the last two make
 * builds of their own in the same temporary folder.
 */
import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { chromium } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'

import {
  buildBareApplication,
  createBareSurroundings,
  startBareApplication,
} from './bare-application.ts'
import type { BareApplication } from './bare-application.ts'

/**
 * For whatever waits on another process: expect.poll gives up after one second by default.
 */
const PATIENCE = { timeout: 20_000 }

/**
 * Adds an inline script while the page is already open. The flag gets set only if the policy lets
 * such a script run.
 */
const INJECT_SCRIPT = `
  const script = document.createElement('script')
  script.textContent = 'window.isInjected = true'
  document.head.append(script)`

let folder: string
let application: BareApplication
let address: string
/** What the outside servers answer by path. */
const served = new Map<string, string | Buffer>([['/token', '{"id_token":"identity"}']])
/**
 * A path without an entry gets an empty answer with status 200, not an error.
 */
const server = createServer(({ url = '' }, response) => response.end(served.get(url)))

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavrix-application-'))
  // Port 0 lets the system pick a free one, so the address is known only after the listening
  // event.
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const buildEnvironment = {
    GOOGLE_DESKTOP_CLIENT_ID: 'client',
    GOOGLE_DESKTOP_CLIENT_SECRET: 'secret',
    GOOGLE_TOKEN_URL: `${address}/token`,
  }
  application = await startBareApplication(folder, buildEnvironment, 'kavrix://auth?code=first')
})

afterAll(async () => {
  // The application ends first, since it may still be writing into the folder that is removed
  // last.
  await application[Symbol.asyncDispose]()
  server.close()
  await rm(folder, { recursive: true, force: true, maxRetries: 10 })
})

test('a sign-in link reaches the page of a starting and of a running application', async () => {
  const { page } = application
  // The first link was given at the start, before this handler exists, so its code has to be kept
  // until the page asks for it.
  await page.evaluate(`window.codes = []
    kavrixDesktop.auth.onHandoff((code) => window.codes.push(code))`)
  await expect.poll(() => page.evaluate('window.codes'), PATIENCE).toEqual(['first'])
  // A second start hands its link to the running application and ends with 0 instead of opening a
  // page of its own.
  expect(await application.startAgain('kavrix://auth?code=second')).toBe(0)
  await expect.poll(() => page.evaluate('window.codes'), PATIENCE).toEqual(['first', 'second'])
})

test('shows its page under the policy, with the bridge and nothing to complain about', async () => {
  const { page } = application
  const complaints: string[] = []
  // Listens before the reload, so that complaints made while the page loads are caught as well.
  page.on('console', (message) => complaints.push(message.text()))
  await page.reload()
  await expect.poll(() => page.evaluate('Boolean(window.kavrixDesktop)')).toBe(true)
  expect(await page.evaluate('window.hasRunInlineScript')).toBe(true)
  expect(await page.evaluate('kavrixDesktop.appVersion')).toMatch(/^\d+\.\d+\.\d+$/)
  expect(await page.evaluate('kavrixDesktop.media.list()')).toEqual([])
  // Has to come before the injection, which adds a complaint on purpose.
  expect(complaints).toEqual([])

  await page.evaluate(INJECT_SCRIPT)
  // Waiting for the complaint first shows that the script was refused, and not merely that it had
  // no time to run.
  await expect.poll(() => complaints.join(), PATIENCE).toContain('Content Security Policy')
  expect(await page.evaluate('window.isInjected')).toBeUndefined()
})

test('signs in with Google through the browser of the system', async () => {
  // Takes the place of the person's browser: it only notes the address.
  const opener = join(application.surroundings.programs, 'xdg-open')
  await writeFile(opener, `#!/bin/sh\nprintf %s "$1" > "${folder}/opened"\n`, { mode: 0o755 })
  // Left without await, because it settles only after the callback further down has been fetched.
  const result = application.page.evaluate('kavrixDesktop.auth.signInWithGoogle()')
  // Reads as empty until the opener has written its file, so the poll goes on instead of failing.
  const opened = () => readFile(join(folder, 'opened'), 'utf8').catch(() => '')
  await expect.poll(opened, PATIENCE).toContain('redirect_uri')
  const { searchParams } = new URL(await opened())
  // Plays Google's redirect: the state goes back just as it came in the address, next to a code.
  // The application then gets its identity token from the /token entry of the local server.
  const answer = new URLSearchParams({ code: 'granted', state: searchParams.get('state') ?? '' })
  const callback = await fetch(`${searchParams.get('redirect_uri')}/?${answer}`)
  expect(await callback.text()).toContain('You can go back to Kavrix')
  expect(await result).toEqual({ kind: 'signed-in', idToken: 'identity', clientId: 'client' })
})

/**
 * Asks the browser's debugging port for its pages. A refused connection gives undefined, which
 * serves both for "not open yet" and for "closed again".
 */
const titleOfPage = async (port: string | undefined): Promise<string | undefined> => {
  const answer = await fetch(`http://127.0.0.1:${port}/json/list`).catch(() => undefined)
  const targets = ((await answer?.json()) ?? []) as { type: string; title: string }[]
  return targets.find(({ type }) => type === 'page')?.title
}

test('puts an update in its own place while it starts, and opens again as the new version', async () => {
  const buildVersion = async (name: string, title: string): Promise<string> => {
    const version = join(folder, name)
    await buildBareApplication(version, { UPDATE_FEED_URL: `${address}/feed` })
    await writeFile(join(version, 'renderer/index.html'), `<title>${title}</title>`)
    return version
  }
  const installed = await buildVersion('installed', 'Old version')
  const next = await buildVersion('next', 'New version')
  const archive = execFileSync('tar', ['-czf', '-', '-C', next, '.'])
  // The size and the hash describe the very bytes served as the release, so the archive must not
  // be packed again after this.
  const sha256 = createHash('sha256').update(archive).digest('hex')
  const release = { url: `${address}/release`, sizeBytes: archive.length, sha256 }
  served.set('/release', archive)
  served.set('/feed', JSON.stringify({ ...release, version: '99.0.0' }))

  await using surroundings = await createBareSurroundings(join(folder, 'updated'))
  const old = surroundings.run(installed)
  // The new version would find itself outdated again.
  old.process.once('exit', () =>
    served.set('/feed', JSON.stringify({ ...release, version: '0.0.1' })),
  )
  // Reads the port afresh on every poll, as the application that starts after the update may take
  // another one.
  const title = async () => titleOfPage(await surroundings.debuggingPort())
  await expect.poll(title, { timeout: 60_000 }).toBe('New version')
  expect(await old.ended).toBe(0)

  const browser = await chromium.connectOverCDP(
    `http://127.0.0.1:${await surroundings.debuggingPort()}`,
  )
  // The process started here has already ended, so the updated application can only be closed
  // through its debugging port.
  await (await browser.newBrowserCDPSession()).send('Browser.close')
  await expect.poll(title, PATIENCE).toBeUndefined()
})

test('a build with an invalid address says which and ends', async () => {
  const invalid = join(folder, 'invalid')
  // The build itself accepts the value. It is the start that ends with 1 and names the setting.
  await buildBareApplication(invalid, { VITE_API_BASE: 'not an address' })
  const { ended, complaints } = application.surroundings.run(invalid)
  expect(await ended).toBe(1)
  expect(complaints.join('')).toContain('apiBase')
})
