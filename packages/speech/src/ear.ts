import { Worker } from 'node:worker_threads'

import { threadAnswer } from '@kavrix/processes'

import type { HeardStretch } from './hearing-thread.ts'

/** Hears one stretch at a time, in a thread that is started when it is needed. */
export type Ear = {
  /** Takes the samples away from the caller. */
  hear: (samples: Float32Array<ArrayBuffer>, signal?: AbortSignal) => Promise<HeardStretch>
  /** Frees the memory of the models. */
  rest: () => void
}

export function createEar(): Ear {
  let thread: Worker | undefined
  const rest = (): void => {
    void thread?.terminate()
    thread = undefined
  }
  const start = (): Worker => {
    const started = new Worker(new URL('./hearing-thread.ts', import.meta.url), { execArgv: [] })
    // One that ends between two stretches hears nothing more.
    const forget = (): void => {
      if (thread === started) thread = undefined
    }
    return started.once('error', forget).once('exit', forget)
  }
  return {
    rest,
    hear: async (samples, signal) => {
      signal?.throwIfAborted()
      thread ??= start()
      thread.ref()
      thread.postMessage(samples, [samples.buffer])
      try {
        const heard = await threadAnswer<HeardStretch>(thread, signal)
        // An idle thread keeps no program from ending.
        thread.unref()
        return heard
      } catch (error) {
        rest()
        throw error
      }
    },
  }
}
