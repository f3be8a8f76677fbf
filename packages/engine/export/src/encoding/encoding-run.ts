import { settleWithSignal } from '@kavrix/engine'

import { errorOf } from './output-sink.ts'

/** What all steps of one encoding share: the first failure or a cancel stops every one of them. */
export type EncodingRun = {
  readonly signal: AbortSignal
  readonly error: Error | undefined
  fail(reason: unknown): void
  /** The value of a task; nothing once the run has stopped, which a failure of the task makes it. */
  wait<Value>(task: Promise<Value>): Promise<Value | undefined>
}

export function createEncodingRun(stoppers: readonly AbortSignal[]): EncodingRun {
  const failure = new AbortController()
  const signal = AbortSignal.any([failure.signal, ...stoppers])
  let error: Error | undefined
  const fail = (reason: unknown): void => {
    if (signal.aborted) return
    error = errorOf(reason)
    failure.abort(error)
  }
  return {
    signal,
    get error() {
      return error
    },
    fail,
    async wait(task) {
      const settled = await settleWithSignal(task, signal)
      if (settled.error) fail(settled.error)
      return settled.value
    },
  }
}
