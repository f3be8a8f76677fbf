import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { Worker } from 'node:worker_threads'

import { threadAnswer } from '@kavrix/processes'

export { greetingOf } from './greetings.ts'
export { interestOf } from './interest.ts'
export { likenessesOf } from './likeness.ts'
export { openingsOf } from './openings.ts'

const learnt = readFileSync(new URL('../model/learnt.json', import.meta.url))

/** Only what was read with the same weights can be compared. */
export const ENCODER_VERSION = createHash('sha1').update(learnt).digest('hex').slice(0, 8)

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

async function readAll(texts: string[], signal?: AbortSignal): Promise<Float32Array[]> {
  if (texts.length <= MOST_FOR_ONE) return readIn(texts, signal)
  const half = Math.ceil(texts.length / 2)
  const halves = [texts.slice(0, half), texts.slice(half)]
  return (await Promise.all(halves.map((some) => readIn(some, signal)))).flat()
}

/** What a film of two hours says, and what is asked for there */
const MOST_KEPT = 4_000

const known = new Map<string, Float32Array>()

/** What topics and sentences mean, as directions: that of a topic lies close to those that tell it. */
export async function meaningsOf(texts: string[], signal?: AbortSignal): Promise<Float32Array[]> {
  signal?.throwIfAborted()
  const own = new Map(texts.map((text) => [text, known.get(text)]))
  const unread = [...own].flatMap(([text, meaning]) => (meaning ? [] : text))
  const read = unread.length > 0 ? await readAll(unread, signal) : []
  if (known.size + read.length > MOST_KEPT) known.clear()
  for (const [at, text] of unread.entries()) {
    own.set(text, read[at]!)
    known.set(text, read[at]!)
  }
  return texts.map((text) => own.get(text)!)
}
