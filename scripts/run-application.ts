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

/** Starts a service on this computer, with arguments such as `--service-port=8443`. */
export const startService = async (
  userDataFolder: string,
  args: readonly string[],
): Promise<RunningService> => {
  const folders = [
    `--data=${join(userDataFolder, 'local-service')}`,
    `--user-data=${userDataFolder}`,
  ]
  const command = [SERVICE_PROGRAM, ...folders, ...args]
  const child = children.spawn(process.execPath, command, {
    stdio: ['pipe', 'pipe', 'inherit'],
    env: { NODE_COMPILE_CACHE: COMPILE_CACHE, ...process.env },
  })
  for await (const line of createInterface({ input: child.stdout! })) {
    const ended = once(child, 'exit')
    const warn = () => console.error('The local service has ended; start again to have one')
    child.once('exit', warn)
    const stop = async (): Promise<void> => {
      child.off('exit', warn)
      child.stdin!.end()
      await ended
    }
    return { facts: JSON.parse(line) as ServiceFacts, stop }
  }
  throw new Error('its local service has ended')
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
