import { once } from 'node:events'
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

import { createChildProcesses, ensureDisplay } from '@kavrix/desktop-shell'
import { chromium } from 'playwright-core'
import type { Page } from 'playwright-core'

import { buildDesktopApplication } from '../app/scripts/build.ts'

export type BareApplication = AsyncDisposable & {
  /** The home folder that the application sees. */
  readonly home: string
  page: Page
  /** Ends the application as the system does, and opens it again on the same data. */
  restart(): Promise<void>
}

const EMPTY_PAGE = '<!doctype html><title>Kavrix</title><link rel="icon" href="data:,">'

const children = createChildProcesses()

/** The main process alone with an empty page, for what the bridge offers without any screen. */
export const startBareApplication = async (
  folder: string,
  buildEnvironment: Record<string, string> = {},
): Promise<BareApplication> => {
  const home = join(folder, 'home')
  const userDataFolder = join(folder, 'user-data')
  for (const name of ['renderer', 'home/Videos', 'home/Downloads']) {
    await mkdir(join(folder, name), { recursive: true })
  }
  await writeFile(join(folder, 'renderer/index.html'), EMPTY_PAGE)
  await writeFile(join(folder, 'renderer/script.js'), 'export const isLoaded = true')
  await buildDesktopApplication(buildEnvironment, join(folder, 'dist'))
  const display = await ensureDisplay()

  const open = async () => {
    const portFile = join(userDataFolder, 'browser', 'DevToolsActivePort')
    await rm(portFile, { force: true })
    const switches = [`--user-data-dir=${userDataFolder}`, '--remote-debugging-port=0']
    const application = children.spawn(
      process.execPath,
      [join(folder, 'dist/main.js'), ...switches],
      {
        stdio: 'inherit',
        env: { PATH: process.env.PATH, HOME: home, DISPLAY: display.display },
      },
    )
    const ended = once(application, 'exit')
    let port = ''
    while (!port && application.exitCode === null) {
      await wait(50)
      port = (await readFile(portFile, 'utf8').catch(() => '')).split('\n')[0] ?? ''
    }
    const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
    let page: Page | undefined
    while (!page) {
      await wait(50)
      page = browser.contexts()[0]?.pages()[0]
    }
    await page.waitForFunction('window.kavrixDesktop')
    const quit = async (): Promise<void> => {
      application.kill('SIGTERM')
      await ended
    }
    return { page, quit }
  }

  let running = await open()
  const bare: BareApplication = {
    home,
    page: running.page,
    async restart() {
      await running.quit()
      running = await open()
      bare.page = running.page
    },
    async [Symbol.asyncDispose]() {
      await running.quit()
      await display[Symbol.asyncDispose]()
    },
  }
  return bare
}
