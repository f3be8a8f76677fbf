import { setTimeout as sleep } from 'node:timers/promises'

import type { Log } from './server/web-server.ts'

export type Jobs = {
  /** Starts work that outlives its request; a failure is printed. */
  run: (name: string, work: () => Promise<void>) => void
  /** A believable wait, shortened or skipped by the service's speed. */
  pause: (seconds: number) => Promise<void>
  /** Aborted when the service stops. */
  signal: AbortSignal
  stop: () => Promise<void>
}

export function createJobs(speed: number, log: Log): Jobs {
  const running = new Set<Promise<void>>()
  const controller = new AbortController()
  const { signal } = controller

  return {
    signal,
    pause: (seconds) => sleep(seconds * speed * 1_000, undefined, { signal }),
    run: (name, work) => {
      const job = work()
        .catch((error: unknown) => {
          if (!signal.aborted) log(`${name} failed: ${String((error as Error)?.stack ?? error)}`)
        })
        .finally(() => running.delete(job))
      running.add(job)
    },
    stop: async () => {
      controller.abort()
      await Promise.all(running)
    },
  }
}
