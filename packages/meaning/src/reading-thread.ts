import { parentPort } from 'node:worker_threads'

import { openEncoder } from './encoder.ts'
import type { Learnt } from './weights.ts'

/** Answers, in a thread of its own, what texts mean to one who has learnt this. */
export async function readIn(learnt: Learnt): Promise<void> {
  const encode = await openEncoder(learnt)
  parentPort!.on('message', (texts: string[]) => parentPort!.postMessage(encode(texts)))
}
