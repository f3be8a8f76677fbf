import { ApiError } from '../api-error.ts'
import { waitUnlessAborted } from '../wait.ts'
import { createEventStreamParser, type EventStreamMessage } from './event-stream-parser.ts'

const RECONNECT_DELAYS_MS = [1_000, 2_000, 5_000, 10_000, 30_000]

export type EventStreamRun = {
  open: (request: { lastEventId?: string; signal: AbortSignal }) => Promise<Response>
  signal: AbortSignal
  shouldReconnect?: boolean
  lastEventId?: string
  onOpen?: () => void
  onEvent: (message: EventStreamMessage) => void
  onClose?: () => void
  wait?: (milliseconds: number, signal: AbortSignal) => Promise<void>
}

/** Follows a stream, through its breaks when it reconnects, until its signal aborts. */
export async function runEventStream({
  open,
  signal,
  shouldReconnect = true,
  lastEventId,
  onOpen,
  onEvent,
  onClose,
  wait = waitUnlessAborted,
}: EventStreamRun): Promise<void> {
  const parser = createEventStreamParser(onEvent, lastEventId)
  let attempt = 0

  async function openOrWait(): Promise<Response | undefined> {
    try {
      return await open({ lastEventId: parser.lastEventId(), signal })
    } catch (failure) {
      if (signal.aborted) return undefined
      const isPassing = failure instanceof ApiError && failure.isRetryable
      if (!shouldReconnect || !isPassing) throw failure
      await waitBeforeReconnecting()
      return undefined
    }
  }

  async function waitBeforeReconnecting(): Promise<void> {
    await wait(RECONNECT_DELAYS_MS[attempt] ?? RECONNECT_DELAYS_MS.at(-1)!, signal)
    attempt += 1
  }

  async function readToTheEnd(answer: Response): Promise<void> {
    try {
      await readEventStreamBody(answer, parser.push, signal)
    } catch (failure) {
      if (shouldReconnect || signal.aborted) return
      throw new ApiError({ status: 0, code: 'network', cause: failure })
    } finally {
      parser.discardPartialEvent()
      onClose?.()
    }
  }

  while (!signal.aborted) {
    const answer = await openOrWait()
    if (!answer) continue
    attempt = 0
    onOpen?.()
    await readToTheEnd(answer)
    if (!shouldReconnect) return
    await waitBeforeReconnecting()
  }
}

/** Hands the body on as text until it ends; an abort ends it like its last byte. */
async function readEventStreamBody(
  { body }: Response,
  push: (text: string) => void,
  signal: AbortSignal,
): Promise<void> {
  if (!body) return
  const reader = body.getReader()
  const decoder = new TextDecoder()
  const cancel = () => void reader.cancel().catch(() => {})
  signal.addEventListener('abort', cancel, { once: true })
  if (signal.aborted) cancel()
  try {
    for (;;) {
      const { done, value } = await reader.read()
      if (done) return
      push(decoder.decode(value, { stream: true }))
    }
  } catch (failure) {
    if (!signal.aborted) throw failure
  } finally {
    signal.removeEventListener('abort', cancel)
    // A listener's failure ends the reading too, and the connection must not outlive it.
    cancel()
  }
}
