import { once } from 'node:events'
import { Worker } from 'node:worker_threads'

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
    const [meanings] = (await once(thread, 'message', { signal })) as [Meaning[]]
    return meanings
  } finally {
    void thread.terminate()
  }
}
