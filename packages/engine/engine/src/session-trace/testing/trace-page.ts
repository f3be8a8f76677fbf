/*
 * Gives a test a storage service held in memory and a page that runs the scripted worker against
 * it. Each task becomes a numbered order whose promise resolves when the worker reports that
 * number done. Meanwhile the page answers requests from the service and credentials questions from
 * the user set with `signIn`. The service is passed in, so a second page with the same service and
 * folder meets what the first one left.
 */
import type { SessionTraceMessage, SessionTraceNotice } from '../messages.ts'
import type {
  TraceAnswer,
  TraceRequest,
  UploaderOrder,
  UploaderReport,
  UploaderTask,
} from './uploader-messages.ts'

export type TraceService = ReturnType<typeof createTraceService>
export type TracePage = ReturnType<typeof openTracePage>

/** `urls` answers the endpoint, `put` storage; 0 breaks the connection. */
export type Operation = 'urls' | 'put'

export const URL_LIFE_MS = 3_600_000

/** The service's side: signed addresses, and what was put there. */
export const createTraceService = () => {
  const stored = new Map<string, Uint8Array<ArrayBuffer>>()
  const records: Record<string, unknown>[] = []
  // Statuses to fail with, used up from the front. With `put` set to `[500, 0]`, the first put
  // gets 500, the second loses its connection and the third goes through.
  const failures: Record<Operation, number[]> = { urls: [], put: [] }
  const log: string[] = []

  const signed = (sessionId: string, name: string | number) => ({
    url: `https://storage/${sessionId}/${name}`,
    headers: { 'x-signed': `${name}` },
  })

  const sign = ({ url, body, sentAt }: TraceRequest): TraceAnswer => {
    // The session is the last segment but one: a path that ends in `/s1/x` gives `s1`.
    const [sessionId = ''] = url.split('/').slice(-2)
    const { pieces, snapshots, ...record } = JSON.parse(body as string)
    // Pieces are logged by number and snapshots by the first four characters of their hash, as in
    // `sign 0 1 ab12`.
    log.push(`sign ${[...pieces, ...snapshots.map((hash: string) => hash.slice(0, 4))].join(' ')}`)
    records.push(record)
    return {
      status: 200,
      body: {
        expiresAt: new Date(sentAt + URL_LIFE_MS).toISOString(),
        pieces: pieces.map((n: number) => ({ n, ...signed(sessionId, n) })),
        snapshots: snapshots.map((projectHash: string) => ({
          projectHash,
          ...signed(sessionId, projectHash),
        })),
      },
    }
  }

  return {
    stored,
    records,
    failures,
    log,
    answer: (request: TraceRequest): TraceAnswer => {
      const operation = request.method === 'POST' ? 'urls' : 'put'
      const failure = failures[operation].shift()
      if (failure !== undefined) {
        log.push(`${operation} ${failure}`)
        // Turns 0 into a missing status, on which the worker's `send` throws.
        return { status: failure || undefined }
      }
      if (operation === 'urls') return sign(request)
      const name = request.url.replace('https://storage/', '')
      // A name is written once: a second put gets 412 and the bytes of the first one stay.
      if (stored.has(name)) return { status: 412 }
      stored.set(name, request.body as Uint8Array<ArrayBuffer>)
      return { status: 200 }
    },
  }
}

/** A page with its worker; the folder holds what survives it. */
export const openTracePage = (service: TraceService, folder: string) => {
  const worker = new Worker(new URL('./scripted-uploader.worker.ts', import.meta.url), {
    type: 'module',
  })
  const notices: SessionTraceNotice[] = []
  const refreshes: boolean[] = []
  const waiting = new Map<number, () => void>()
  let userId: string | undefined = 'ada'
  let orders = 0

  const post = (order: UploaderOrder): void => worker.postMessage(order)

  const order = (task: UploaderTask): Promise<void> =>
    new Promise((resolve) => {
      orders += 1
      // Registered before the order is posted, so that its `done` finds the resolver.
      waiting.set(orders, resolve)
      post({ id: orders, ...task })
    })

  worker.addEventListener('message', ({ data }: MessageEvent<UploaderReport>) => {
    if (data.type === 'done') waiting.get(data.id)?.()
    else if (data.type === 'notice') notices.push(data.notice)
    else if (data.type === 'request') {
      // The id here is the question's, counted by the worker apart from the numbers in `orders`,
      // so it must not be entered in `waiting`.
      post({ id: data.id, do: 'answer', answer: service.answer(data.request) })
    } else {
      refreshes.push(data.refresh)
      const credentials = { base: 'https://service/traces', authorization: 'Bearer t' }
      const answer = userId === undefined ? undefined : { ...credentials, userId }
      post({ id: data.id, do: 'answer', answer })
    }
  })

  // Posted before the caller can send anything. Messages keep their order, so the worker knows its
  // folder by the time of the first task.
  void order({ do: 'open', folder })
  return {
    notices,
    /** Whether each question for credentials asked for fresh ones. */
    refreshes,
    signIn: (id: string | undefined) => {
      userId = id
    },
    send: (message: SessionTraceMessage) => order({ do: 'receive', message }),
    advance: (durationMs: number) => order({ do: 'advance', durationMs }),
    // Stops the worker at once, in the middle of whatever it does; promises of orders still under
    // way never resolve.
    close: () => worker.terminate(),
  }
}
