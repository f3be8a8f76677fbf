import type { ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { createInterface } from 'node:readline'

import type { Display } from '@kavrix/desktop-shell'
import type { LocalService } from '@kavrix/local-service'
import { createChildProcesses } from '@kavrix/processes'

import { COMPILE_CACHE } from './compile-cache.ts'

const ROOT = join(import.meta.dirname, '..')
const SERVICE_PROGRAM = join(ROOT, 'packages', 'local-service', 'src', 'main.ts')
const APPLICATION_PROGRAM = join(ROOT, 'app', 'dist', 'main.js')

export type ServiceFacts = Omit<LocalService, 'stop'>

export type RunningService = {
  facts: ServiceFacts
  /** Completes when the service has saved. */
  stop: () => Promise<void>
}

export type ApplicationOptions = {
  display: Display
  arguments: readonly string[]
  environment?: NodeJS.ProcessEnv
}

const children = createChildProcesses()

const launchService = async (args: readonly string[]) => {
  const child = children.spawn(process.execPath, [SERVICE_PROGRAM, ...args], {
    stdio: ['pipe', 'pipe', 'inherit'],
    env: { NODE_COMPILE_CACHE: COMPILE_CACHE, ...process.env },
  })
  for await (const line of createInterface({ input: child.stdout! })) {
    return {
      facts: JSON.parse(line) as ServiceFacts,
      ended: once(child, 'exit'),
      end: () => child.stdin!.end(),
    }
  }
  throw new Error('its local service has ended')
}

/** What crashes it again and again would do so for ever. */
const MOST_RESTARTS = 3

/**
 * Starts a service on this computer, with arguments such as `--service-port=8443`. One that crashes
 * is started again at its addresses, and goes on with what it was doing.
 */
export const startService = async (
  userDataFolder: string,
  args: readonly string[],
): Promise<RunningService> => {
  const folders = [
    `--data=${join(userDataFolder, 'local-service')}`,
    `--user-data=${userDataFolder}`,
  ]
  let running = launchService([...folders, ...args])
  const { facts } = await running
  const ports = [`--service-port=${facts.port}`, `--plain-port=${facts.plainPort}`]
  let isWanted = true

  const keepRunning = async (restarts = 0): Promise<void> => {
    await (
      await running
    ).ended
    if (!isWanted) return
    if (restarts === MOST_RESTARTS) throw new Error('it has crashed too often')
    running = launchService([...folders, ...args, ...ports])
    await keepRunning(restarts + 1)
  }
  keepRunning().catch(() => console.error('The local service has ended; start again to have one'))

  const stop = async (): Promise<void> => {
    isWanted = false
    const service = await running.catch(() => undefined)
    service?.end()
    await service?.ended
  }
  return { facts, stop }
}

/** The page knows the service by names and one port; these lead it to where the service listens. */
const switchesFor = ({ addresses, port, plainAddress, certificateKeyDigest }: ServiceFacts) => [
  ...[addresses.api, addresses.storage].map((address) => {
    return `--host-mapping=${new URL(address).host}=127.0.0.1:${port}`
  }),
  `--trusted-certificate=${certificateKeyDigest}`,
  `--website=${plainAddress}`,
]

/** Starts the built application, which ends on its own terms, against that service. */
export const startApplication = (
  service: ServiceFacts,
  { display, environment = process.env, arguments: args }: ApplicationOptions,
): ChildProcess =>
  children.spawn(process.execPath, [APPLICATION_PROGRAM, ...switchesFor(service), ...args], {
    stdio: 'inherit',
    env: { NODE_COMPILE_CACHE: COMPILE_CACHE, ...environment, ...display.environment },
  })
