import type { ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { createInterface } from 'node:readline'

import { createChildProcesses } from '@kavrix/desktop-shell'
import type { LocalService } from '@kavrix/local-service'

import { COMPILE_CACHE } from './compile-cache.ts'

const ROOT = join(import.meta.dirname, '..')
const SERVICE_PROGRAM = join(ROOT, 'packages', 'local-service', 'src', 'main.ts')
const APPLICATION_PROGRAM = join(ROOT, 'app', 'dist', 'main.js')

export type ServiceFacts = Omit<LocalService, 'stop'>

export type RunningApplication = {
  application: ChildProcess
  service: ServiceFacts
  /** Waits until the service has saved; the application ends on its own terms. */
  stopService: () => Promise<void>
}

export type RunOptions = {
  userDataFolder: string
  display: string
  /** Arguments of the application. */
  applicationArguments?: readonly string[]
  /** Arguments of the local service, such as `--service-port=8443`. */
  serviceArguments?: readonly string[]
  environment?: NodeJS.ProcessEnv
}

const children = createChildProcesses()

const startService = async (folder: string, args: readonly string[]) => {
  const command = [SERVICE_PROGRAM, `--data=${folder}`, ...args]
  const child = children.spawn(process.execPath, command, {
    stdio: ['pipe', 'pipe', 'inherit'],
    env: { NODE_COMPILE_CACHE: COMPILE_CACHE, ...process.env },
  })
  const ended = once(child, 'exit').then(([code]) => {
    if (code !== 0) console.error('The local service has ended; start again to have one')
  })
  const stop = async (): Promise<void> => {
    child.stdin!.end()
    await ended
  }
  for await (const line of createInterface({ input: child.stdout! })) {
    return { facts: JSON.parse(line) as ServiceFacts, stop }
  }
  throw new Error('The local service ended before it was ready')
}

/** The page knows the service by names and one port; these lead it to where the service listens. */
const switchesFor = ({ addresses, port, plainAddress, certificateKeyDigest }: ServiceFacts) => [
  ...[addresses.api, addresses.storage].map((address) => {
    return `--host-mapping=${new URL(address).host}=127.0.0.1:${port}`
  }),
  `--trusted-certificate=${certificateKeyDigest}`,
  `--website=${plainAddress}`,
]

/** Runs the built application against a service of its own on this computer. */
export const runApplication = async (options: RunOptions): Promise<RunningApplication> => {
  const { userDataFolder, display, environment = process.env } = options
  const { applicationArguments = [], serviceArguments = [] } = options
  const serviceFolder = join(userDataFolder, 'local-service')
  const { facts, stop } = await startService(serviceFolder, serviceArguments)
  const command = [APPLICATION_PROGRAM, ...switchesFor(facts), ...applicationArguments]
  const application = children.spawn(process.execPath, command, {
    stdio: 'inherit',
    env: { NODE_COMPILE_CACHE: COMPILE_CACHE, ...environment, DISPLAY: display },
  })
  return { application, service: facts, stopService: stop }
}
