/*
 * Runs the uploader in a worker whose time moves on order and whose requests and credentials
 * questions go to the page as messages. Each question gets a number, and its promise resolves when
 * an `answer` order with that number arrives. The other orders are reported as done once handled;
 * for `receive` and `advance` this means that the uploader is asleep again.
 */
import type { TraceCredentials } from '../messages.ts'
import type { Sleep } from '../worker/alarm.ts'
import { createSessionTraceUploader } from '../worker/session-trace-uploader.ts'
import type {
  TraceAnswer,
  TraceRequest,
  UploaderOrder,
  UploaderReport,
} from './uploader-messages.ts'

const worker = globalThis as unknown as DedicatedWorkerGlobalScope
let folder = ''

const report = (message: UploaderReport): void => worker.postMessage(message)

let now = 0
let sleeping: { until: number; end: () => void } | undefined
let hearAsleep: (() => void)[] = []

const sleep: Sleep = (durationMs, signal) =>
  new Promise((resolve) => {
    // An abort can reach a sleep that is already over; comparing `end` keeps it from clearing a
    // newer sleep.
    const end = () => {
      if (sleeping?.end === end) sleeping = undefined
      resolve()
    }
    sleeping = { until: now + durationMs, end }
    signal.addEventListener('abort', end)
    for (const hear of hearAsleep) hear()
    hearAsleep = []
  })

/** Once everything that can be done now is done. */
const asleep = async (): Promise<void> => {
  if (!sleeping) await new Promise<void>((resolve) => hearAsleep.push(resolve))
}

const answers = new Map<number, (answer: never) => void>()

const ask = <Answer>(question: (id: number) => UploaderReport): Promise<Answer> =>
  new Promise((resolve) => {
    // Answered entries stay in the map, so its size is a number not used before.
    const id = answers.size
    answers.set(id, resolve)
    report(question(id))
  })

const send = async (url: string, { method, headers, body }: RequestInit): Promise<Response> => {
  const request = { url, method, headers, body, sentAt: now } as TraceRequest
  const { status, body: answer } = await ask<TraceAnswer>((id) => ({
    type: 'request',
    id,
    request,
  }))
  // `fetch` rejects with a `TypeError` when the connection fails, so a missing status ends the
  // same way.
  if (status === undefined) throw new TypeError('Failed to fetch')
  return new Response(JSON.stringify(answer), { status })
}

const uploader = createSessionTraceUploader({
  openRoot: async () =>
    (await navigator.storage.getDirectory()).getDirectoryHandle(folder, { create: true }),
  auth: (refresh) => ask<TraceCredentials | undefined>((id) => ({ type: 'auth', id, refresh })),
  notify: (notice) => report({ type: 'notice', notice }),
  now: () => now,
  sleep,
  // The middle value makes the factor in `createBackOff` 0.8 + 0.4 * 0.5 = 1, without any spread.
  random: () => 0.5,
  send: send as typeof fetch,
})

/**
 * Stops at each wake-up on the way. From 0, with sleeps until 1,000 and then 3,000,
 * `advance(2_500)` ends the first at 1,000, lets the work it starts settle, leaves the second
 * alone and sets the clock to 2,500.
 */
const advance = async (durationMs: number): Promise<void> => {
  const end = now + durationMs
  await asleep()
  for (let next = sleeping; next && next.until <= end; next = sleeping) {
    now = Math.max(now, next.until)
    next.end()
    await asleep()
  }
  now = end
}

worker.addEventListener('message', async ({ data }: MessageEvent<UploaderOrder>) => {
  // Answers get no `done`. They arrive while another order is still awaited in this handler, and
  // that order can depend on them to finish.
  if (data.do === 'answer') {
    answers.get(data.id)?.(data.answer as never)
    return
  }
  if (data.do === 'open') folder = data.folder
  else if (data.do === 'advance') await advance(data.durationMs)
  else {
    await uploader.receive(data.message)
    await asleep()
  }
  report({ type: 'done', id: data.id })
})
