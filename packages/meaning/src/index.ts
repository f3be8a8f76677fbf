import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { Worker } from 'node:worker_threads'

import { threadAnswer } from '@kavrix/processes'

export { likenessesOf } from './likeness.ts'
export { openingsOf } from './openings.ts'

/** Only what was read with the same weights can be compared. */
export const encoderVersion = (): string =>
  createHash('sha1')
    .update(readFileSync(new URL('../model/learnt.json', import.meta.url)))
    .digest('hex')
    .slice(0, 8)

/** More texts are shared by two threads: getting ready takes each as long as 150 of them. */
const MOST_FOR_ONE = 300

/** It takes 300 MB, and whoever asks something soon asks again. */
const IDLE_MS = 120_000

const openThread = (): Worker =>
  new Worker(new URL('./meaning-thread.ts', import.meta.url), { execArgv: [] })

const idle = new Map<Worker, NodeJS.Timeout>()

function keep(thread: Worker, forMs: number): void {
  const end = (): void => {
    idle.delete(thread)
    void thread.terminate()
  }
  thread.unref()
  idle.set(thread, setTimeout(end, forMs).unref())
}

async function readIn(texts: string[], signal?: AbortSignal): Promise<Float32Array[]> {
  const [[known, timer] = []] = idle
  const thread = known ?? openThread()
  clearTimeout(timer)
  idle.delete(thread)
  thread.ref()
  try {
    thread.postMessage(texts)
    const read = await threadAnswer<Float32Array[]>(thread, signal)
    // One is enough for whatever is asked next.
    keep(thread, idle.size > 0 ? 0 : IDLE_MS)
    return read
  } catch (error) {
    void thread.terminate()
    throw error
  }
}

/** What topics and sentences mean, as directions: that of a topic lies close to those that tell it. */
export async function meaningsOf(texts: string[], signal?: AbortSignal): Promise<Float32Array[]> {
  signal?.throwIfAborted()
  if (texts.length <= MOST_FOR_ONE) return readIn(texts, signal)
  const half = Math.ceil(texts.length / 2)
  const halves = [texts.slice(0, half), texts.slice(half)]
  return (await Promise.all(halves.map((some) => readIn(some, signal)))).flat()
}
