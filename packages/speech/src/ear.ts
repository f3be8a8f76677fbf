import { once } from 'node:events'
import { Worker } from 'node:worker_threads'

import type { HeardStretch } from './hearing-thread.ts'

/** Hears one stretch at a time, in a thread that is started when it is needed. */
export type Ear = {
  /** Takes the samples away from the caller. */
  hear: (samples: Float32Array<ArrayBuffer>, signal?: AbortSignal) => Promise<HeardStretch>
  /** Frees the memory of the models. */
  rest: () => Promise<void>
}

export function createEar(): Ear {
  let thread: Worker | undefined
  const rest = async (): Promise<void> => {
    const ending = thread
    thread = undefined
    await ending?.terminate()
  }
  return {
    rest,
    hear: async (samples, signal) => {
      signal?.throwIfAborted()
      thread ??= new Worker(new URL('./hearing-thread.ts', import.meta.url), { execArgv: [] })
      thread.postMessage(samples, [samples.buffer])
      try {
        const [heard] = (await once(thread, 'message', { signal })) as [HeardStretch]
        return heard
      } catch (error) {
        await rest()
        throw error
      }
    },
  }
}
