/*
 * Turns messages to a worker into promises. Each question gets an id and an entry in a shared map;
 * the reply with that id, a timeout, a failed send or the end of the worker takes the entry out
 * and settles it. Taking removes the entry, so the first of these wins and a later one finds
 * nothing. The first failure of the worker is final: it is kept, later questions are rejected with
 * it, and no new worker is started.
 */
import { BlockCacheError, reportBlockCacheError } from '../block-cache-error.ts'
import { CACHE_NAMESPACE, UNASKED } from '../messages.ts'
import type { BlockCacheReply, BlockCacheRequest } from '../messages.ts'

/**
 * The condition holds for every request; it is there to apply `Omit` to each member of the union
 * by itself. On the whole union, `Omit` would keep only the fields that all members share and lose
 * `blockIndices` or `deletes`.
 */
type WithoutAddress<Request> = Request extends unknown ? Omit<Request, 'id' | 'namespace'> : never
export type Question = WithoutAddress<BlockCacheRequest>

export type WorkerPort = {
  /** Rejects when the worker has failed, refuses or, for reads, does not answer in time. */
  ask<Type extends BlockCacheReply['type']>(
    question: Question,
    expected: readonly Type[],
    transfer?: ArrayBuffer[],
  ): Promise<Extract<BlockCacheReply, { type: Type }>>
  readonly hasFailed: boolean
}

export type WorkerPortOptions = {
  startWorker: () => Worker
  /** A failure that no request waits for. */
  report: (operation: string, error: unknown) => void
  readTimeoutMs: number
}

/** A worker that fails is reported once, and not for each request that fails with it. */
export const reportFailedRequest = (
  port: WorkerPort,
  operation: string,
  sourceId: string | undefined,
  error: unknown,
): void => {
  if (!port.hasFailed) reportBlockCacheError(operation, sourceId, error)
}

type Waiting = {
  settle: (reply: BlockCacheReply) => void
  fail: (error: unknown) => void
  timer?: ReturnType<typeof setTimeout>
}

const errorOf = ({ name, message }: { name: string; message: string }): BlockCacheError =>
  new BlockCacheError(message, { code: name })

export const createWorkerPort = (options: WorkerPortOptions): WorkerPort => {
  const { startWorker, report, readTimeoutMs } = options
  const waiting = new Map<number, Waiting>()
  let nextId = 1
  let worker: Worker | undefined
  let failure: unknown

  const take = (id: number): Waiting | undefined => {
    const request = waiting.get(id)
    waiting.delete(id)
    clearTimeout(request?.timer)
    return request
  }

  const end = (error: unknown): void => {
    if (failure !== undefined) return
    // Set before anything is reported or rejected, so that whoever handles a rejection already
    // sees `hasFailed` and `reportFailedRequest` stays quiet.
    failure = error
    report('worker', error)
    worker?.terminate()
    worker = undefined
    // Each turn deletes the entry it stands on, which a Map allows during a walk without skipping
    // the others.
    for (const id of waiting.keys()) take(id)?.fail(error)
  }

  const receive = (reply: BlockCacheReply): void => {
    const request = take(reply.id)
    if (request && reply.type === 'error') request.fail(errorOf(reply))
    else if (request) request.settle(reply)
    else if (reply.type === 'error') {
      // Nobody waits for this id. Ids count up from 1, so `UNASKED` belongs to no question; any
      // other id was given up before, for example by a timeout. A late reply that is no error is
      // dropped.
      report(reply.id === UNASKED ? 'commit' : 'late reply', errorOf(reply))
    }
  }

  const start = (): void => {
    try {
      worker = startWorker()
    } catch (error) {
      end(error)
      return
    }
    worker.addEventListener('message', ({ data }: MessageEvent<BlockCacheReply>) => receive(data))
    // The event names no request, so none can be rejected here, and the worker goes on.
    worker.addEventListener('messageerror', () => {
      const message = 'Block cache worker sent a reply that could not be read'
      report('reply', new BlockCacheError(message, { code: 'messageerror' }))
    })
    worker.addEventListener('error', (event) => {
      event.preventDefault()
      end(event.error ?? new Error(event.message || 'Block cache worker failed'))
    })
  }

  const timeOut = (id: number): void => {
    const message = `Block cache read timed out after ${readTimeoutMs} ms`
    take(id)?.fail(new BlockCacheError(message, { code: 'timeout' }))
  }

  const send = (question: Question, transfer: ArrayBuffer[]): Promise<BlockCacheReply> =>
    new Promise((settle, fail) => {
      if (!worker) {
        fail(failure ?? new Error('Persistent cache unavailable'))
        return
      }
      const id = nextId
      nextId += 1
      const timer =
        question.type === 'read' ? setTimeout(() => timeOut(id), readTimeoutMs) : undefined
      // The entry has to be in the map before the message is sent, or the catch below would find
      // nothing to reject.
      waiting.set(id, { settle, fail, timer })
      try {
        worker.postMessage({ ...question, id, namespace: CACHE_NAMESPACE }, transfer)
      } catch (error) {
        const message = `Block cache ${question.type} could not be sent`
        take(id)?.fail(new BlockCacheError(message, { code: 'postMessage', cause: error }))
      }
    })

  start()
  return {
    async ask(question, expected, transfer = []) {
      const reply = await send(question, transfer)
      // Error replies do not get this far, as `receive` rejects them. This stops an answer the
      // caller did not provide for, such as `full` where only `write` was expected.
      const isExpected = expected.some((type) => type === reply.type)
      if (!isExpected) throw new Error(`Block cache ${question.type} was answered ${reply.type}`)
      return reply as Extract<BlockCacheReply, { type: (typeof expected)[number] }>
    },
    get hasFailed() {
      return failure !== undefined
    },
  }
}
