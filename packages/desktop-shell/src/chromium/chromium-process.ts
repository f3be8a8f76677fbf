import { existsSync } from 'node:fs'
import { createInterface } from 'node:readline'
import type { Readable, Writable } from 'node:stream'

import type { ChildProcesses } from '@kavrix/processes'

import { programEnvironment } from '../program-environment.ts'
import { createDebuggingConnection, type DebuggingConnection } from './debugging-connection.ts'

export type ChromiumOptions = {
  program: string
  /** The name under which the desktop groups and labels the window. */
  windowClass: string
  profileFolder: string
  /** The one extension that the browser loads. */
  extensionFolder: string
  startUrl: string
  /** What the page is told; by itself the browser offers only languages it has been translated into. */
  locale: string
  /** Left out where the window is in sight from the start, and the desktop knows the best place. */
  hiddenPlace: { left: number; top: number } | undefined
  width: number
  height: number
  /** Which addresses the browser uses in place of the named hosts. */
  hostMappings: Readonly<Record<string, string>>
  trustedCertificateKeys: readonly string[]
  debuggingPort?: string
}

export type Chromium = {
  readonly connection: DebuggingConnection
  readonly ended: Promise<void>
  /** What it complained of before it ended. */
  readonly lastWords: Promise<string>
  kill(): void
}

const GRAPHICS_DEVICES = ['/dev/dri', '/dev/nvidiactl', '/dev/dxg']

/**
 * Left to itself on a computer without one, the browser starts its graphics process three times until
 * it draws in software, and the page's first picture waits for that.
 */
const hasGraphicsDevice = (): boolean => GRAPHICS_DEVICES.some((path) => existsSync(path))

/** What every start of the browser needs on this computer, with or without a window. */
export const machineArguments = (): string[] => [
  '--enable-unsafe-swiftshader',
  // Pages then leave out what is slow to draw in software, such as a blur of the whole window.
  ...(hasGraphicsDevice()
    ? []
    : ['--use-angle=swiftshader-webgl', '--blink-settings=prefersReducedTransparency=true']),
  // The browser's own sandbox cannot work for the superuser.
  ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
]

const argumentsOf = (options: ChromiumOptions): string[] => {
  const { hiddenPlace } = options
  const rules = Object.entries(options.hostMappings).map(
    ([host, target]) => `MAP ${host} ${target}`,
  )
  return [
    `--app=${options.startUrl}`,
    `--accept-lang=${options.locale}`,
    `--class=${options.windowClass}`,
    `--user-data-dir=${options.profileFolder}`,
    ...(hiddenPlace ? [`--window-position=${hiddenPlace.left},${hiddenPlace.top}`] : []),
    `--window-size=${options.width},${options.height}`,
    `--host-resolver-rules=${rules.join(',')}`,
    '--remote-debugging-pipe',
    ...(options.debuggingPort ? [`--remote-debugging-port=${options.debuggingPort}`] : []),
    ...(options.trustedCertificateKeys.length > 0
      ? [`--ignore-certificate-errors-spki-list=${options.trustedCertificateKeys.join(',')}`]
      : []),
    // Hides the bar that warns of unusual switches.
    '--test-type',
    '--autoplay-policy=no-user-gesture-required',
    '--disable-background-networking',
    // A window waits out of sight for its first picture, which a hidden page would never draw.
    '--disable-backgrounding-occluded-windows',
    '--disable-component-update',
    '--disable-default-apps',
    `--disable-extensions-except=${options.extensionFolder}`,
    `--load-extension=${options.extensionFolder}`,
    '--disable-features=Translate',
    '--disable-sync',
    // Otherwise the page's storage, with the session in it, reaches the disk up to a minute late.
    '--enable-aggressive-domstorage-flushing',
    // These two together take away what only a browser has: the address in the corner under every
    // link, its commands for pages and tabs, and with them the key that closes the window.
    '--force-app-mode',
    '--app-id=',
    '--hide-crash-restore-bubble',
    '--no-default-browser-check',
    '--no-first-run',
    '--password-store=basic',
    ...machineArguments(),
  ]
}

/** The line that names the reason is not always the very last. */
const LINES_KEPT = 5

const lastLinesOf = async (output: Readable): Promise<string> => {
  const lines: string[] = []
  for await (const line of createInterface({ input: output })) {
    lines.push(line)
    if (lines.length > LINES_KEPT) lines.shift()
  }
  return lines.join('\n')
}

export const startChromium = (options: ChromiumOptions, children: ChildProcesses): Chromium => {
  const browser = children.spawn(options.program, argumentsOf(options), {
    stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    env: programEnvironment(),
  })
  const [, , complaints, output, input] = browser.stdio
  return {
    connection: createDebuggingConnection(input as Readable, output as Writable),
    ended: new Promise((resolve) => {
      browser.once('exit', () => resolve())
      browser.once('error', () => resolve())
    }),
    lastWords: lastLinesOf(complaints as Readable),
    kill: () => void browser.kill('SIGKILL'),
  }
}
