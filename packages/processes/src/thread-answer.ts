import { once } from 'node:events'
import type { Worker } from 'node:worker_threads'

/** The next message of a thread. One that ends instead, be it without an error, has failed. */
export async function threadAnswer<Answer>(thread: Worker, signal?: AbortSignal): Promise<Answer> {
  const { promise: ended, reject } = Promise.withResolvers<never>()
  const fail = (code: number): void => reject(new Error(`The thread ended with ${code}`))
  const hear = (): unknown => thread.off('exit', fail)
  thread.once('exit', fail)
  // Who was busy meanwhile hears of the answer, or of the error, and of the end at once.
  thread.once('message', hear)
  thread.once('error', hear)
  try {
    const [answer] = (await Promise.race([once(thread, 'message', { signal }), ended])) as [Answer]
    return answer
  } finally {
    thread.off('exit', fail).off('message', hear).off('error', hear)
  }
}
