import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { CHROMIUM_NAMES, machineArguments } from '@kavrix/desktop-shell'
import { createChildProcesses, findProgram } from '@kavrix/processes'

export type HeadlessBrowser = AsyncDisposable & { ended: Promise<void> }

type Visit = {
  url: URL
  /** The port on this computer that answers for the address's host. Nothing else can be reached. */
  port: number
  certificateKeyDigest: string
}

const children = createChildProcesses()

/** Opens one page in a browser with a profile of its own, which ends with this process at the latest. */
export async function openHeadlessBrowser(visit: Visit): Promise<HeadlessBrowser> {
  const program = findProgram(...CHROMIUM_NAMES)
  if (!program) throw new Error('Chromium is not installed')
  const profile = await mkdtemp(join(tmpdir(), 'kavrix-render-'))
  const switches = [
    '--headless',
    `--user-data-dir=${profile}`,
    `--host-resolver-rules=MAP ${visit.url.host} 127.0.0.1:${visit.port},MAP * ~NOTFOUND`,
    `--ignore-certificate-errors-spki-list=${visit.certificateKeyDigest}`,
    '--no-proxy-server',
    '--no-first-run',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-extensions',
    '--password-store=basic',
    ...machineArguments(),
  ]
  const browser = children.spawn(program, [...switches, visit.url.href], {
    stdio: 'ignore',
    // What a killed browser leaves behind then goes with its profile.
    env: { ...process.env, TMPDIR: profile },
  })
  const ended = new Promise<void>((resolve) => {
    browser.once('exit', () => resolve()).once('error', () => resolve())
  })
  return {
    ended,
    async [Symbol.asyncDispose]() {
      browser.kill('SIGKILL')
      await ended
      await rm(profile, { recursive: true, force: true, maxRetries: 10 })
    },
  }
}
