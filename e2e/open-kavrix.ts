import { execFile } from 'node:child_process'
import type { ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { mkdir, mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { promisify } from 'node:util'

import { ensureDisplay } from '@kavrix/desktop-shell'
import { chromium } from 'playwright-core'
import type { Page } from 'playwright-core'

import { buildApplication } from '../scripts/application-build.ts'
import { startApplication, startService } from '../scripts/run-application.ts'
import type { RunningService } from '../scripts/run-application.ts'

const run = promisify(execFile)

const TEST_DEVICES = join(import.meta.dirname, '..', 'scripts', 'test-devices')

const QUIT_WITHIN_MS = 30_000

/** Files that the test camera (MJPEG) and microphone (WAV) play in place of a pattern and beeps. */
type DeviceFiles = { camera?: string; microphone?: string }

type Surroundings = DeviceFiles & {
  /** Where the application gets yt-dlp from, in place of the internet. */
  codeHostUrl?: string
}

export type OpenKavrix = AsyncDisposable & {
  page: Page
  /** Everything that the page has complained about. */
  complaints: string[]
  downloadsFolder: string
  /** Quits as a person does, and opens the application again on the same data. */
  restart(): Promise<Page>
  /** Ends the application without any warning, and opens it again on the same data. */
  killAndRestart(): Promise<Page>
  /** Signs in the way the website does: with a link that the system hands to the application. */
  signIn(email: string, options?: { isOnboarded: boolean }): Promise<void>
  /** Chooses files of this computer in the page, as a person does in a file dialog. */
  chooseFiles(paths: readonly string[]): Promise<void>
  /** Asks the local service's control part. */
  control(path: string, body: object): Promise<Record<string, unknown>>
}

const until = async <Value>(read: () => Promise<Value | undefined>): Promise<Value> => {
  const deadline = Date.now() + 60_000
  while (Date.now() < deadline) {
    const value = await read().catch(() => undefined)
    if (value) return value
    await new Promise((resolve) => setTimeout(resolve, 100))
  }
  throw new Error('The application did not get ready within a minute')
}

/** The browser writes the port it took into its profile. */
const debuggingPortOf = (userDataFolder: string): Promise<string> =>
  until(async () => {
    const file = join(userDataFolder, 'browser', 'DevToolsActivePort')
    return (await readFile(file, 'utf8')).split('\n')[0]
  })

export const openKavrix = async ({
  codeHostUrl,
  ...devices
}: Surroundings = {}): Promise<OpenKavrix> => {
  await buildApplication(() => {})
  const screen = await ensureDisplay()
  const userDataFolder = await mkdtemp(join(tmpdir(), 'kavrix-person-'))
  await mkdir(join(userDataFolder, 'Downloads'))
  const complaints: string[] = []
  let service: RunningService
  let application: ChildProcess

  const open = async (): Promise<Page> => {
    await rm(join(userDataFolder, 'browser', 'DevToolsActivePort'), { force: true })
    service = await startService(userDataFolder, ['--service-control', '--speed=0'])
    application = startApplication(service.facts, {
      display: screen,
      arguments: [
        `--user-data-dir=${userDataFolder}`,
        '--remote-debugging-port=0',
        ...(codeHostUrl ? [`--code-host=${codeHostUrl}`] : []),
      ],
      environment: {
        ...process.env,
        HOME: userDataFolder,
        PATH: TEST_DEVICES + delimiter + process.env.PATH,
        KAVRIX_TEST_CAMERA: devices.camera,
        KAVRIX_TEST_MICROPHONE: devices.microphone,
      },
    })
    const port = await debuggingPortOf(userDataFolder)
    const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
    const page = await until(async () => browser.contexts()[0]?.pages()[0])
    page.on('console', (message) => {
      if (message.type() === 'error') complaints.push(message.text())
    })
    page.on('pageerror', (error) => complaints.push(error.message))
    await page.waitForURL(/\/(sign-in|home|welcome)$/)
    return page
  }

  const kill = async (): Promise<void> => {
    const browser = await kavrix.page.context().browser()!.newBrowserCDPSession()
    const { processInfo } = await browser.send('SystemInfo.getProcessInfo')
    const ended = once(application, 'exit')
    application.kill('SIGKILL')
    process.kill(processInfo.find(({ type }) => type === 'browser')!.id, 'SIGKILL')
    await ended
  }

  const quit = async (): Promise<void> => {
    const ended = once(application, 'exit')
    // One that has ended by itself would be waited for in place of the test's own error.
    if (application.kill('SIGTERM')) await ended
    await service.stop()
  }

  /** A test that failed may have left a page that asks whether to stay, and would hide its error. */
  const killUnlessItQuits = async (): Promise<void> => {
    const timer = setTimeout(() => void kill().catch(() => {}), QUIT_WITHIN_MS)
    await quit()
    clearTimeout(timer)
  }

  const control = async (path: string, body: object): Promise<Record<string, unknown>> => {
    const answer = await fetch(`${service.facts.plainAddress}/control/${path}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    })
    return (await answer.json().catch(() => ({}))) as Record<string, unknown>
  }

  const kavrix: OpenKavrix = {
    page: await open(),
    complaints,
    downloadsFolder: join(userDataFolder, 'Downloads'),
    control,
    async restart() {
      await quit()
      kavrix.page = await open()
      return kavrix.page
    },
    async killAndRestart() {
      await kill()
      await service.stop()
      kavrix.page = await open()
      return kavrix.page
    },
    async signIn(email, { isOnboarded } = { isOnboarded: true }) {
      const { code } = await control('handoff-codes', { email, isOnboarded })
      const link = `kavrix://auth?code=${String(code)}`
      const env = { ...process.env, HOME: userDataFolder, ...screen.environment }
      const registration = ['query', 'default', 'x-scheme-handler/kavrix']
      await until(async () => (await run('xdg-mime', registration, { env })).stdout)
      await run('xdg-open', [link], { env })
      await kavrix.page.waitForURL(/\/(home|welcome)$/)
    },
    async chooseFiles(paths) {
      const session = await kavrix.page.context().newCDPSession(kavrix.page)
      const expression = `document.body.appendChild(Object.assign(document.createElement('input'), { type: 'file', multiple: true, id: 'chosen' }))`
      const { result } = await session.send('Runtime.evaluate', { expression })
      await session.send('DOM.setFileInputFiles', {
        files: [...paths],
        objectId: result.objectId,
      })
    },
    async [Symbol.asyncDispose]() {
      await killUnlessItQuits()
      await screen[Symbol.asyncDispose]()
      await rm(userDataFolder, { recursive: true, force: true, maxRetries: 10 })
    },
  }
  return kavrix
}
