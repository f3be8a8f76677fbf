import { settleWithSignal } from '@kavrix/engine'

/** How a step that did not get through ended. */
type Interruption = { error?: Error; cancelled?: true }

/** Where an export writes. */
export type OutputSink = {
  /** At a position counted from the start of the file. */
  write(bytes: Uint8Array, position: number): void | Promise<void>
  /** Ends when the sink can take more. */
  backpressure?(options: { signal?: AbortSignal }): Promise<Interruption & { writable?: boolean }>
  close(options: { signal?: AbortSignal }): Promise<Interruption & { closed?: boolean }>
  abort?(reason: string): void
}

/** A sink that ends in exactly one way: failed, aborted or closed. */
export type OutputSinkAdapter = {
  /** The first failure. */
  readonly error: Error | undefined
  readonly failureSignal: AbortSignal
  /** The extent of the file; parts of it may have been written twice. */
  readonly bytesWritten: number
  write(bytes: Uint8Array, position: number): void
  /** Waits until all that was written has arrived and the sink can take more. */
  drain(signal?: AbortSignal): Promise<Interruption & { delivered: boolean }>
  close(signal?: AbortSignal): Promise<Interruption & { closed: boolean }>
  abort(reason: string): void
}

export const CANCELLED_REASON = 'Export cancelled'

export const errorOf = (reason: unknown): Error =>
  reason instanceof Error ? reason : new Error(String(reason))

export function abortSink(sink: OutputSink, reason: string): void {
  try {
    sink.abort?.(reason)
  } catch {
    // Why the export ended matters more than how its output took that.
  }
}

export function createOutputSinkAdapter(sink: OutputSink): OutputSinkAdapter {
  const failure = new AbortController()
  const pending = new Set<Promise<void>>()
  let state: 'open' | 'aborted' | 'closed' = 'open'
  let error: Error | undefined
  let bytesWritten = 0

  const fail = (reason: unknown): void => {
    if (error || state !== 'open') return
    error = errorOf(reason)
    failure.abort(error)
  }
  const interruptionOf = (signal?: AbortSignal): Interruption | undefined => {
    if (error) return { error }
    return state === 'aborted' || signal?.aborted ? { cancelled: true } : undefined
  }
  const hear = async <Answer extends Interruption>(
    answer: Promise<Answer>,
    signal: AbortSignal | undefined,
    isDone: (answer: Answer) => boolean | undefined,
    subject: string,
  ): Promise<Interruption | undefined> => {
    const { value, error: thrown } = await settleWithSignal(answer, signal)
    if (thrown ?? value?.error) fail(thrown ?? value?.error)
    const interruption = interruptionOf(signal)
    if (interruption || value?.cancelled) return interruption ?? { cancelled: true }
    if (!value || !isDone(value)) throw new Error(`Output sink returned no ${subject} outcome`)
    return undefined
  }

  return {
    get error() {
      return error
    },
    get bytesWritten() {
      return bytesWritten
    },
    failureSignal: failure.signal,
    write(bytes, position) {
      if (error || state !== 'open') return
      bytesWritten = Math.max(bytesWritten, position + bytes.length)
      try {
        const written = sink.write(bytes, position)?.catch(fail)
        if (!written) return
        pending.add(written)
        void written.then(() => pending.delete(written))
      } catch (reason) {
        fail(reason)
      }
    },
    async drain(signal) {
      while (pending.size > 0 && !interruptionOf(signal)) {
        await settleWithSignal(Promise.all(pending), signal)
      }
      let interruption = interruptionOf(signal)
      if (!interruption && sink.backpressure) {
        const answer = sink.backpressure({ signal })
        interruption = await hear(answer, signal, ({ writable }) => writable, 'readiness')
      }
      return { delivered: !interruption, ...interruption }
    },
    async close(signal) {
      let interruption = interruptionOf(signal)
      if (!interruption && state === 'open') {
        interruption = await hear(sink.close({ signal }), signal, ({ closed }) => closed, 'close')
      }
      if (!interruption) state = 'closed'
      return { closed: !interruption, ...interruption }
    },
    abort(reason) {
      if (state !== 'open') return
      state = 'aborted'
      pending.clear()
      abortSink(sink, reason)
    },
  }
}
