/*
 * Puts two functions on the page's window for a test to call: one plays a short session through
 * the trace worker, the other counts the entries left under one folder of the origin's private
 * storage. The session posts its start, context, project and one chunk in a row, then holds back
 * its end until the worker's 'next' notice arrives.
 */
import { startSessionTraceWorker } from '../../packages/engine/engine/src/session-trace/index.ts'
import type {
  SessionTraceMessage,
  SessionTraceNotice,
  TraceCredentials,
} from '../../packages/engine/engine/src/session-trace/index.ts'

declare global {
  interface Window {
    traceSession: typeof traceSession
    tracesLeft: () => Promise<number>
  }
}

/** A session from its start to its end. */
const traceSession = async (auth: TraceCredentials): Promise<void> => {
  const worker = startSessionTraceWorker()
  const sessionId = crypto.randomUUID()
  const post = (message: SessionTraceMessage): void => worker.postMessage(message)
  const isSigned = new Promise<void>((resolve) => {
    worker.addEventListener('message', ({ data }: MessageEvent<SessionTraceNotice>) => {
      // Credentials go out whenever the worker asks, so its request may come at any point among
      // the messages below.
      if (data.type === 'auth') post({ type: 'auth', auth })
      if (data.type === 'next') resolve()
    })
  })
  const record = { surface: 'editor', release: 'test' }
  post({ type: 'start', sessionId, userId: auth.userId, record, budget: 1_000_000 })
  post({ type: 'context', sessionId, context: {} })
  post({ type: 'project', sessionId, json: '{"title":"a"}', switched: true })
  post({ type: 'chunk', sessionId, seq: 0, chunk: new Uint8Array(1_000), marker: false })
  await isSigned
  post({ type: 'end', sessionId, firstUnclaimedSeq: 0 })
}

window.traceSession = traceSession
window.tracesLeft = async () => {
  const root = await navigator.storage.getDirectory()
  // Without the create option this rejects when the folder does not exist, so tracesLeft then
  // fails and does not give 0.
  const sessions = await root.getDirectoryHandle('engine-sessions')
  return (await Array.fromAsync(sessions.keys())).length
}
