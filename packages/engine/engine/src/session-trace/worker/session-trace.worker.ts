/*
 * Runs the uploader in a dedicated worker and ties it to the page by messages. Credentials skip
 * the uploader's message chain and settle the oldest open request; other messages go to receive.
 */
import type { SessionTraceMessage, SessionTraceNotice, TraceCredentials } from '../messages.ts'
import { createSessionTraceUploader } from './session-trace-uploader.ts'

const worker = globalThis as unknown as DedicatedWorkerGlobalScope
/** The page answers in the order in which it was asked. */
const asked: ((credentials: TraceCredentials | undefined) => void)[] = []

/**
 * The gzip buffer is transferred, not copied, so the worker cannot read it after this call.
 */
const notify = (notice: SessionTraceNotice): void =>
  worker.postMessage(notice, notice.type === 'ready' ? [notice.gzip.buffer] : [])

const uploader = createSessionTraceUploader({
  openRoot: () => navigator.storage.getDirectory(),
  auth: (refresh) =>
    new Promise((resolve) => {
      asked.push(resolve)
      notify({ type: 'auth', refresh })
    }),
  notify,
})

worker.addEventListener('message', ({ data }: MessageEvent<SessionTraceMessage>) => {
  if (data.type === 'auth') asked.shift()?.(data.auth)
  else void uploader.receive(data)
})
