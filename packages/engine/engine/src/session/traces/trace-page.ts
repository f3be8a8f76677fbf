import { startSessionTraceWorker } from '../../session-trace/index.ts'
import type {
  SessionTraceMessage,
  SessionTraceNotice,
  SignedUpload,
  TraceCredentials,
} from '../../session-trace/index.ts'
import { setTraceConsumer } from '../../trace/index.ts'
import type { TraceChunk } from '../../trace/index.ts'
import { readSessionEnds } from './session-ends.ts'

/** The signed-in user, as far as traces need one. */
export type TraceAccount = {
  credentials: () => TraceCredentials | undefined
  renew: () => Promise<unknown>
}

export type SessionNotice = Extract<SessionTraceNotice, { sessionId: string }>

export type PostToWorker = (message: SessionTraceMessage, transfer?: Transferable[]) => void

type TracePlatform = {
  startWorker: () => Pick<Worker, 'postMessage' | 'onmessage'>
  /** Answers the HTTP status. */
  putPiece: (upload: SignedUpload, body: Uint8Array<ArrayBuffer>) => Promise<number>
}

/** What the traces of one page share. */
export type TracePage = Pick<TracePlatform, 'putPiece'> & {
  readonly handlers: Map<string, (notice: SessionNotice) => void>
  /** The platform limits the bodies of all keep-alive requests together. */
  keepAliveBytes: number
  /** Starts the worker on first use. */
  connect: (account: TraceAccount) => PostToWorker
  /** Has the worker finish the sessions of earlier pages; only the first call does anything. */
  resume: (account: TraceAccount) => void
  /** The newest consumer gets the chunks, until it calls the result. */
  consume: (consumer: (chunk: TraceChunk) => void) => () => void
}

const whenIdleAfterLoad = (task: () => void): void => {
  const whenIdle = () =>
    typeof requestIdleCallback === 'function' ? requestIdleCallback(task) : setTimeout(task)
  if (document.readyState === 'complete') whenIdle()
  else window.addEventListener('load', whenIdle, { once: true })
}

const sessionTraceAuth = async (account: TraceAccount, refresh: boolean) => {
  if (refresh) await account.renew().catch(() => undefined)
  return account.credentials()
}

const createConnection = (platform: TracePlatform, handlers: TracePage['handlers']) => {
  let post: PostToWorker | undefined
  let latestAccount: TraceAccount
  // The worker takes each answer for that of its oldest question.
  let answers = Promise.resolve()
  const receive = ({ data: notice }: MessageEvent<SessionTraceNotice>): void => {
    if ('sessionId' in notice) handlers.get(notice.sessionId)?.(notice)
    if (notice.type !== 'auth') return
    answers = answers
      .then(() => sessionTraceAuth(latestAccount, notice.refresh))
      .catch(() => undefined)
      .then((auth) => post?.({ type: 'auth', auth }))
  }
  return (account: TraceAccount): PostToWorker => {
    latestAccount = account
    if (post) return post
    const worker = platform.startWorker()
    worker.onmessage = receive
    post = (message, transfer = []) => worker.postMessage(message, transfer)
    return post
  }
}

export const createTracePage = (platform: TracePlatform): TracePage => {
  const handlers: TracePage['handlers'] = new Map()
  const connect = createConnection(platform, handlers)
  let consumers: ((chunk: TraceChunk) => void)[] = []
  let hasResumed = false
  return {
    handlers,
    keepAliveBytes: 0,
    putPiece: platform.putPiece,
    connect,
    resume(account) {
      if (hasResumed) return
      hasResumed = true
      whenIdleAfterLoad(() => {
        try {
          connect(account)({ type: 'resume', ends: readSessionEnds() })
        } catch {
          // The sessions stay on disk for a later page.
        }
      })
    },
    consume(consumer) {
      consumers.push(consumer)
      setTraceConsumer(consumer)
      return () => {
        consumers = consumers.filter((other) => other !== consumer)
        setTraceConsumer(consumers.at(-1))
      }
    },
  }
}

export const tracePage = createTracePage({
  startWorker: startSessionTraceWorker,
  putPiece: async ({ url, headers }, body) =>
    (await fetch(url, { method: 'PUT', headers, body, keepalive: true })).status,
})
