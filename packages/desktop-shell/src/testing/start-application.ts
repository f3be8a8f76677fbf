/*
 * Runs the test application as a child process of Node and gives a test the handles to drive and
 * end it. The child writes its reports to standard output, and they wait in a small store until
 * the test takes them by event name. Opening a page takes a 'loaded' report first, then finds the
 * browser's debugging port in the user data folder and connects to it. Disposal kills the child,
 * awaits its exit and then removes the folder.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { setTimeout as wait } from 'node:timers/promises'

import { chromium, type Page } from 'playwright-core'

import type { Display } from '../display/index.ts'
import { connectWithoutDriver, type UndrivenPage } from './undriven-page.ts'

type Report = { event: string; value?: unknown }

export type TestApplication = AsyncDisposable & {
  readonly process: ChildProcess
  readonly userDataFolder: string
  readonly ended: Promise<number | null>
  /** The value of the next report of this event that no earlier call has taken. */
  reported(event: string): Promise<unknown>
  openPage(): Promise<Page>
  openUndrivenPage(): Promise<UndrivenPage>
}

export type TestApplicationOptions = {
  display: Display
  userDataFolder?: string
  args?: readonly string[]
  settings?: object
}

/**
 * Pairs reports with callers, whichever side comes first. For one event, at most one of the two
 * lists has entries, because a report looks for a waiting caller before it is stored, and a caller
 * looks for a stored report before it waits. Both sides are served in order of arrival.
 */
const createReports = () => {
  const arrived: Report[] = []
  const waiting: { event: string; resolve(value: unknown): void }[] = []
  return {
    add(report: Report) {
      const index = waiting.findIndex(({ event }) => event === report.event)
      if (index < 0) arrived.push(report)
      else waiting.splice(index, 1)[0]?.resolve(report.value)
    },
    take(event: string): Promise<unknown> {
      const index = arrived.findIndex((report) => report.event === event)
      if (index >= 0) return Promise.resolve(arrived.splice(index, 1)[0]?.value)
      return new Promise((resolve) => waiting.push({ event, resolve }))
    },
  }
}

/**
 * Port 0 on the command line lets the browser choose, so the number has to be read from the file
 * it writes, where it is the first line. A missing or empty file means another look 20
 * milliseconds later, and the loop has no time limit of its own.
 */
const debuggingPortOf = async (userDataFolder: string): Promise<string> => {
  for (;;) {
    const text = await readFile(
      join(userDataFolder, 'browser', 'DevToolsActivePort'),
      'utf8',
    ).catch(() => '')
    const [port] = text.split('\n')
    if (port) return port
    await wait(20)
  }
}

export const startTestApplication = async ({
  display,
  args = [],
  settings = {},
  ...options
}: TestApplicationOptions): Promise<TestApplication> => {
  const userDataFolder =
    options.userDataFolder ?? (await mkdtemp(join(tmpdir(), 'desktop-shell-test-')))
  const child = spawn(
    process.execPath,
    [
      join(import.meta.dirname, 'test-application.ts'),
      `--user-data-dir=${userDataFolder}`,
      '--remote-debugging-port=0',
      ...args,
    ],
    {
      env: { ...process.env, ...display.environment, TEST_SETTINGS: JSON.stringify(settings) },
      stdio: ['ignore', 'pipe', 'inherit'],
    },
  )
  // The value is null when a signal ended the process, as it is after disposal.
  const ended = new Promise<number | null>((resolve) => child.once('exit', resolve))
  const reports = createReports()
  createInterface(child.stdout).on('line', (line) => reports.add(JSON.parse(line) as Report))

  return {
    process: child,
    userDataFolder,
    ended,
    reported: reports.take,
    // Each call uses up one 'loaded' report, so a second call waits for another load.
    async openPage() {
      await reports.take('loaded')
      const port = await debuggingPortOf(userDataFolder)
      const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
      const page = browser.contexts()[0]?.pages()[0]
      if (!page) throw new Error('The application shows no page')
      // Without a listener, this connection would answer the browser's questions itself.
      page.on('dialog', () => {})
      return page
    },
    async openUndrivenPage() {
      await reports.take('loaded')
      return connectWithoutDriver(await debuggingPortOf(userDataFolder))
    },
    async [Symbol.asyncDispose]() {
      child.kill('SIGKILL')
      await ended
      // The exit comes first because a running child could still write here. A folder that the
      // caller passed in is removed as well.
      await rm(userDataFolder, { recursive: true, force: true, maxRetries: 20, retryDelay: 100 })
    },
  }
}
