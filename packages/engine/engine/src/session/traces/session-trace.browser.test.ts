/*
 * Tests a session trace from its start to its hand-over, with the worker and the upload replaced
 * by recorders. goLive starts the trace and returns what was posted and uploaded, and the tests
 * play the worker's part by sending notices through `tell` and `sign`, or unload the page with a
 * pagehide event. They then check the order of the messages, the uploaded bytes and the session
 * ends left in storage.
 */
import { project } from '@kavrix/editor-document/testing'
import { expect, onTestFinished, test } from 'vitest'

import { createPreviewIntentStore } from '../../preview/intent/index.ts'
import type { SessionTraceMessage, SessionTraceNotice } from '../../session-trace/index.ts'
import { flushTraceChunks } from '../../trace/index.ts'
import { readSessionEnds } from './session-ends.ts'
import { startSessionTrace } from './session-trace.ts'
import { createTracePage } from './trace-page.ts'

const credentials = { base: '/sessions', authorization: 'Bearer x', userId: 'user' }

const goLive = (isSignedIn = true) => {
  const messages: SessionTraceMessage[] = []
  const uploads: Uint8Array<ArrayBuffer>[] = []
  const worker: Pick<Worker, 'postMessage' | 'onmessage'> = {
    // Cloned on arrival, so a message is kept as it was when posted. The transfer list is ignored.
    postMessage: (message: SessionTraceMessage) => void messages.push(structuredClone(message)),
    onmessage: null,
  }
  // Answers 412, which the upload takes for a stored piece.
  const putPiece = async (_: unknown, body: Uint8Array<ArrayBuffer>) => (uploads.push(body), 412)
  const page = { ...createTracePage({ startWorker: () => worker, putPiece }), resume() {} }
  const playback = createPreviewIntentStore()
  const trace = startSessionTrace(
    {
      account: { credentials: () => (isSignedIn ? credentials : undefined), renew: async () => {} },
      app: { release: 'v1 beta', environment: 'test', errorReporting: () => undefined },
      surface: 'editor',
      playback,
      project: () => project({}),
      subscribeProject: () => () => {},
      engine: { audio: () => undefined, webgl: () => null },
    },
    page,
  )
  // Ends are kept in localStorage, so they are cleared here, or the next test would read them too.
  onTestFinished(() => (trace.end(), void readSessionEnds()))
  // Starting the trace posts nothing yet; the playback failure below sets the session off.
  expect(messages).toEqual([])
  playback.fail('first error')
  // The handler is registered under the session's id, which is how the test learns it. With nobody
  // signed in there is none, and the id stays empty.
  const [sessionId = ''] = page.handlers.keys()
  const tell = (data: SessionTraceNotice) =>
    worker.onmessage?.call(worker as Worker, new MessageEvent('message', { data }))
  // Signs piece 0, the first of the session, with an upload that never expires.
  const sign = () => {
    const upload = { n: 0, url: '/piece', headers: {} }
    tell({ type: 'next', sessionId, pieces: [{ n: 0, upload, expiresAt: Infinity }] })
  }
  const types = () => messages.map(({ type }) => type)
  return { trace, page, messages, uploads, sessionId, tell, sign, types }
}

const unload = () => window.dispatchEvent(new Event('pagehide'))

test('a session is started, described and only then ended; nobody signed in, none is', async () => {
  expect(goLive(false).messages).toEqual([])
  const { trace, messages, types } = goLive()
  trace.end()
  // Polled because the context is gathered asynchronously: the end is asked for before it is
  // ready, yet must be posted after it.
  await expect.poll(types).toEqual(['start', 'project', 'chunk', 'context', 'end'])
  expect(messages[3]).toMatchObject({
    context: { app: { release: 'v1-beta' }, os: { name: 'Linux' } },
  })
})

test('an unloading page uploads its last piece itself, and notes where it ends', async () => {
  const { messages, uploads, sessionId, sign } = goLive()
  sign()
  unload()
  // The START chunk, number 0, is the only one, so the page claims everything and the worker's
  // share would begin at 1.
  expect(messages.at(-1)).toEqual({ type: 'end', sessionId, firstUnclaimedSeq: 1 })
  expect(readSessionEnds()).toEqual({ [sessionId]: [1] })
  // No ready piece was sent, so the page built this body itself, and a real decompressor must
  // accept it.
  const inflated = new Blob(uploads).stream().pipeThrough(new DecompressionStream('gzip'))
  expect(await new Response(inflated).text()).toContain('START')
  await expect
    .poll(() => messages)
    .toContainEqual({ type: 'claimed', sessionId, n: 0, stored: true })
})

test.each(['unsigned', 'over the budget'])('a piece that is %s is left to the worker', (why) => {
  const { messages, uploads, sessionId, sign, page } = goLive()
  if (why !== 'unsigned') sign()
  // Of the 65,536 bytes allowed, 65,530 leave six, less than a gzip header alone.
  page.keepAliveBytes = why === 'unsigned' ? 0 : 65_530
  unload()
  expect(messages.at(-1)).toEqual({ type: 'end', sessionId, firstUnclaimedSeq: 0 })
  // The end is recorded all the same, for the piece that the worker is to make.
  expect([uploads, readSessionEnds()]).toEqual([[], { [sessionId]: [1] }])
})

test('compressed pieces are sealed before they pile up, and a full queue gets one marker', () => {
  const { messages, sessionId, tell, types } = goLive()
  // Puts the START chunk among the open ones; without an open chunk nothing would be sealed.
  flushTraceChunks()
  const ready = (n: number, bytes: number) =>
    tell({ type: 'ready', sessionId, n, firstSeq: n, lastSeq: n, gzip: new Uint8Array(bytes) })
  ready(0, 50_000)
  expect(types()).not.toContain('seal')
  ready(1, 100_000)
  expect(types().at(-1)).toBe('seal')
  tell({ type: 'full', sessionId, budget: 1 })
  // Comes after the queue is full, so it must not add a chunk behind the marker.
  tell({ type: 'version', sessionId, hash: 'late' })
  flushTraceChunks()
  expect(messages.slice(-2)).toMatchObject([{ type: 'seal' }, { type: 'chunk', marker: true }])
})
