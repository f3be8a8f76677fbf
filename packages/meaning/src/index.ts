import { Worker } from 'node:worker_threads'

import { threadAnswer } from '@kavrix/processes'

import type { Meaning } from './likeness.ts'

export { likenessesOf, type Meaning } from './likeness.ts'

/** Reads what texts mean, in a thread that ends with it: it takes 300 MB. */
export async function meaningsOf(texts: string[], signal?: AbortSignal): Promise<Meaning[]> {
  if (texts.length === 0) return []
  signal?.throwIfAborted()
  const thread = new Worker(new URL('./meaning-thread.ts', import.meta.url), {
    workerData: texts,
    execArgv: [],
  })
  try {
    return await threadAnswer<Meaning[]>(thread, signal)
  } finally {
    void thread.terminate()
  }
}
