import { Worker } from 'node:worker_threads'

import { threadAnswer } from '@kavrix/processes'

import type { Meaning } from './likeness.ts'

export { likenessesOf, type Meaning } from './likeness.ts'

/** What is looked for, and what is said. */
export type Texts = { phrases: string[]; sentences: string[] }

export type Meanings = { phrases: Float32Array[]; sentences: Meaning[] }

/** More sentences are shared by two threads: getting ready takes each as long as 150 of them. */
const MOST_FOR_ONE = 300

/** In a thread that ends with it: it takes 300 MB. */
async function readIn(texts: Texts, signal?: AbortSignal): Promise<Meanings> {
  const thread = new Worker(new URL('./meaning-thread.ts', import.meta.url), {
    workerData: texts,
    execArgv: [],
  })
  try {
    return await threadAnswer<Meanings>(thread, signal)
  } finally {
    void thread.terminate()
  }
}

/** Reads what texts mean. */
export async function meaningsOf(texts: Texts, signal?: AbortSignal): Promise<Meanings> {
  signal?.throwIfAborted()
  const { phrases, sentences } = texts
  if (sentences.length <= MOST_FOR_ONE) return readIn(texts, signal)
  const half = Math.ceil(sentences.length / 2)
  const [first, second] = await Promise.all([
    readIn({ phrases, sentences: sentences.slice(0, half) }, signal),
    readIn({ phrases: [], sentences: sentences.slice(half) }, signal),
  ])
  return { phrases: first.phrases, sentences: [...first.sentences, ...second.sentences] }
}
