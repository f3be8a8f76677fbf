import type { ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { delimiter, join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

import { ensureDisplay } from '@kavrix/desktop-shell'
import { createChildProcesses } from '@kavrix/processes'
import { chromium } from 'playwright-core'
import type { Page } from 'playwright-core'

import { buildDesktopApplication } from '../app/scripts/build.ts'

const EMPTY_PAGE = `<!doctype html>
<title>Kavrix</title>
<link rel="icon" href="data:,">
<script>window.hasRunInlineScript = true</script>`

const children = createChildProcesses()

/** Builds the main process alone, with an empty page, for what it does without any screen. */
export const buildBareApplication = async (
  applicationFolder: string,
  environment: Record<string, string> = {},
): Promise<void> => {
  const page = join(applicationFolder, 'renderer')
  await mkdir(page, { recursive: true })
  await writeFile(join(page, 'index.html'), EMPTY_PAGE)
  await writeFile(join(page, 'script.js'), 'export const isLoaded = true')
  await buildDesktopApplication(environment, join(applicationFolder, 'dist'))
}

export type BareSurroundings = AsyncDisposable & {
  /** The home folder that the application sees. */
  readonly home: string
  /** Programs here take the place of the system's own. */
  readonly programs: string
  run(applicationFolder: string, ...args: string[]): RunningProcess
  /** The port at which the page can be debugged, once there is one. */
  debuggingPort(): Promise<string | undefined>
}

export type RunningProcess = {
  process: ChildProcess
  /** Its exit status. */
  ended: Promise<number | null>
  complaints: string[]
}

/** A display and folders for one person; all applications that run here share their data. */
export const createBareSurroundings = async (folder: string): Promise<BareSurroundings> => {
  const home = join(folder, 'home')
  const programs = join(folder, 'programs')
  const userDataFolder = join(folder, 'user-data')
  for (const path of [join(home, 'Videos'), join(home, 'Downloads'), programs]) {
    await mkdir(path, { recursive: true })
  }
  const display = await ensureDisplay()
  const portFile = join(userDataFolder, 'browser', 'DevToolsActivePort')
  const PATH = [programs, process.env.PATH].join(delimiter)
  const env = { PATH, HOME: home, ...display.environment }

  return {
    home,
    programs,
    run(applicationFolder, ...args) {
      const program = join(applicationFolder, 'dist/main.js')
      const switches = [`--user-data-dir=${userDataFolder}`, '--remote-debugging-port=0']
      const child = children.spawn(process.execPath, [program, ...switches, ...args], {
        stdio: ['ignore', 'inherit', 'pipe'],
        env,
      })
      const complaints: string[] = []
      child.stderr?.on('data', (text) => complaints.push(String(text)))
      const ended = once(child, 'close').then(([status]) => status as number | null)
      return { process: child, ended, complaints }
    },
    debuggingPort: async () =>
      (await readFile(portFile, 'utf8').catch(() => '')).split('\n')[0] || undefined,
    async [Symbol.asyncDispose]() {
      await display[Symbol.asyncDispose]()
    },
  }
}

export type BareApplication = AsyncDisposable & {
  readonly surroundings: BareSurroundings
  page: Page
  /** Ends the application as the system does, and opens it again on the same data. */
  restart(): Promise<void>
  /** Starts it beside the one that runs, as the system does to open a link; gives the exit status. */
  startAgain(...args: string[]): Promise<number | null>
}

export const startBareApplication = async (
  folder: string,
  buildEnvironment: Record<string, string> = {},
  ...firstArguments: string[]
): Promise<BareApplication> => {
  const applicationFolder = join(folder, 'application')
  await buildBareApplication(applicationFolder, buildEnvironment)
  const surroundings = await createBareSurroundings(folder)

  const open = async (...args: string[]) => {
    await rm(join(folder, 'user-data/browser/DevToolsActivePort'), { force: true })
    const application = surroundings.run(applicationFolder, ...args)
    application.process.stderr?.pipe(process.stderr)
    let port: string | undefined
    while (!port) {
      if (application.process.exitCode !== null) throw new Error(application.complaints.join(''))
      await wait(50)
      port = await surroundings.debuggingPort()
    }
    const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
    let page: Page | undefined
    while (!page) {
      await wait(50)
      page = browser.contexts()[0]?.pages()[0]
    }
    const isReady = () => page.evaluate('Boolean(window.kavrixDesktop)')
    // The page may still be on its way, and is then asked again.
    while (!(await isReady().catch(() => false))) await wait(50)
    const quit = async (): Promise<void> => {
      application.process.kill('SIGTERM')
      await application.ended
    }
    return { page, quit }
  }

  let running = await open(...firstArguments)
  const bare: BareApplication = {
    surroundings,
    page: running.page,
    async restart() {
      await running.quit()
      running = await open()
      bare.page = running.page
    },
    startAgain: (...args) => surroundings.run(applicationFolder, ...args).ended,
    async [Symbol.asyncDispose]() {
      await running.quit()
      await surroundings[Symbol.asyncDispose]()
    },
  }
  return bare
}
