import { Worker } from 'node:worker_threads'

import { threadAnswer } from './thread-answer.ts'

/** Has a thread answer a question, which it gets as its next message. */
export type AskThread = <Answer>(question: unknown, signal?: AbortSignal) => Promise<Answer>

/**
 * Threads of one script, each for one question at a time. Getting ready takes them long, so one of them waits for the
 * next question, but not for longer than this.
 */
export function createThreads(script: URL, idleMs: number): AskThread {
  const idle = new Map<Worker, NodeJS.Timeout>()
  const ended = new WeakSet<Worker>()
  const take = (thread: Worker): void => {
    clearTimeout(idle.get(thread))
    idle.delete(thread)
  }
  const start = (): Worker => {
    const thread = new Worker(script, { execArgv: [] })
    // One that ends while it waits answers nothing more.
    const end = (): void => {
      ended.add(thread)
      take(thread)
    }
    return thread.on('error', end).on('exit', end)
  }
  return async <Answer>(question: unknown, signal?: AbortSignal): Promise<Answer> => {
    const thread = idle.keys().next().value ?? start()
    take(thread)
    thread.ref()
    try {
      thread.postMessage(question)
      const answer = await threadAnswer<Answer>(thread, signal)
      // An idle thread keeps no program from ending.
      thread.unref()
      // It may have ended right behind its answer.
      if (ended.has(thread)) return answer
      if (idle.size > 0) void thread.terminate()
      else idle.set(thread, setTimeout(() => void thread.terminate(), idleMs).unref())
      return answer
    } catch (error) {
      void thread.terminate()
      throw error
    }
  }
}
