/*
 * Runs the npm start command on a fresh build with a throwaway home folder. It checks that a
 * second start gives way to the first, and that a sign-in link reaches the application after it
 * was closed. The folder is both HOME and the profile, and its path stands in the command lines,
 * which is how the tests find the processes of their own run. The page is reached through the port
 * file that the browser writes into that folder.
 */
import { execFile, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'

import { ensureDisplay } from '@kavrix/desktop-shell'
import { chromium } from 'playwright-core'
import type { Page } from 'playwright-core'
import { afterEach, beforeEach, expect, test } from 'vitest'

import { runningProcesses } from '../packages/desktop-shell/src/testing/processes.ts'
import { buildApplication } from '../scripts/application-build.ts'

const run = promisify(execFile)

const PATIENCE = { timeout: 60_000 }

let folder: string

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavrix-start-'))
  await buildApplication(() => {})
})

afterEach(() => rm(folder, { recursive: true, force: true, maxRetries: 10 }))

const start = () => {
  // Port 0 lets the system choose a free port, which the browser then writes into
  // DevToolsActivePort.
  const switches = [`--user-data-dir=${folder}`, '--remote-debugging-port=0']
  return spawn('npm', ['run', '--silent', 'start:ready', '--', ...switches], {
    cwd: join(import.meta.dirname, '..'),
    env: { ...process.env, HOME: folder },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
}

const commands = () =>
  runningProcesses()
    .map(({ command }) => command)
    .filter((command) => command.includes(folder))

/**
 * The cut to 200 characters only shortens what a failure prints; the filter by folder has seen the
 * whole lines.
 */
const nothingRuns = () =>
  expect.poll(() => commands().map((command) => command.slice(0, 200)), PATIENCE).toEqual([])

const portFile = () => join(folder, 'browser', 'DevToolsActivePort')

/**
 * A missing file reads as empty text, which does not match, so the poll goes on until a port
 * number is there.
 */
const windowIsOpen = () =>
  expect.poll(() => readFile(portFile(), 'utf8').catch(() => ''), PATIENCE).toMatch(/^\d+/)

const openPage = async (): Promise<Page> => {
  await windowIsOpen()
  const [port] = (await readFile(portFile(), 'utf8')).split('\n')
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
  await expect.poll(() => browser.contexts()[0]?.pages().length, PATIENCE).toBe(1)
  return browser.contexts()[0]!.pages()[0]!
}

test('a second start brings the first to the front, and nothing outlives the command', async () => {
  const first = start()
  await windowIsOpen()

  const second = start()
  // Both waits begin together, because an exit that happened while the output was still being read
  // would otherwise be missed.
  const [said] = await Promise.all([second.stdout.toArray(), once(second, 'exit')])
  expect(said.join('')).toBe('Kavrix: it runs already; its window comes to the front\n')
  expect(second.exitCode).toBe(0)

  // Killed by itself, npm tells its script nothing.
  first.kill('SIGKILL')
  await nothingRuns()
})

/** What the website's page holds for a person who has signed in there. */
const readSignInLink = async (): Promise<string> => {
  // The address comes from the command line of a running process, so this works only while the
  // application is open.
  const website = /--website=(\S+)/.exec(commands().join(' '))?.[1]
  const form = new URLSearchParams({ email: 'alex@kavrix.test' })
  const answer = await fetch(`${website}/desktop/sign-in`, { method: 'POST', body: form })
  return /kavrix:[^"]+/.exec(await answer.text())?.[0] ?? ''
}

const registeredHandler = async (): Promise<string> => {
  const query = ['query', 'default', 'x-scheme-handler/kavrix']
  return (await run('xdg-mime', query, { env: { ...process.env, HOME: folder } })).stdout
}

/** Lets the test see the page of an application that the system starts for a link. */
const watchStartsByLink = async (): Promise<void> => {
  const entry = join(folder, '.local/share/applications/kavrix-kavrix.desktop')
  const text = await readFile(entry, 'utf8')
  await writeFile(entry, text.replace(' %u', ' --remote-debugging-port=0 %u'))
}

test('a link that the browser still shows signs in to the closed application', async () => {
  await using screen = await ensureDisplay()
  start()
  const firstPage = await openPage()
  await firstPage.waitForURL('**/sign-in')
  const link = await readSignInLink()
  await expect.poll(registeredHandler, PATIENCE).toContain('kavrix')
  await firstPage.close()
  await nothingRuns()

  // An old port file would satisfy windowIsOpen at once and send openPage to a port where nothing
  // listens.
  await rm(portFile())
  await watchStartsByLink()
  const env = { ...process.env, HOME: folder, ...screen.environment }
  // Not awaited until the page is closed, since xdg-open can last as long as the application that
  // it starts.
  const opening = run('xdg-open', [link], { env })
  const page = await openPage()
  await page.waitForURL('**/welcome')
  await page.getByRole('heading', { name: "Tell us why you're here." }).waitFor()
  await page.close()
  await opening
  await nothingRuns()
})
