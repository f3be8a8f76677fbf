import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { Worker } from 'node:worker_threads'

import { threadAnswer } from '@kavrix/processes'

export { interestOf } from './interest.ts'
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

const idle: Worker[] = []

function end(thread: Worker): void {
  if (idle.includes(thread)) idle.splice(idle.indexOf(thread), 1)
  void thread.terminate()
}

async function readIn(texts: string[], signal?: AbortSignal): Promise<Float32Array[]> {
  const script = new URL('./meaning-thread.ts', import.meta.url)
  const thread = idle.pop() ?? new Worker(script, { execArgv: [] })
  thread.ref()
  try {
    thread.postMessage(texts)
    const read = await threadAnswer<Float32Array[]>(thread, signal)
    thread.unref()
    idle.push(thread)
    // One is enough for whatever is asked next.
    setTimeout(() => idle.includes(thread) && end(thread), idle.length > 1 ? 0 : IDLE_MS).unref()
    return read
  } catch (error) {
    end(thread)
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
