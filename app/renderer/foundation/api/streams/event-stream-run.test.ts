import { expect, test } from 'vitest'

import { ApiError } from '../api-error.ts'
import type { EventStreamMessage } from './event-stream-parser.ts'
import { type EventStreamRun, runEventStream } from './event-stream-run.ts'

type Opening = string | Error | ((signal: AbortSignal) => Response)

/** Follows openings one after another and ends the run when none is left. */
async function runOver(openings: Opening[], options: Partial<EventStreamRun> = {}) {
  const ending = new AbortController()
  const seen = { ids: [] as unknown[], waits: [] as number[], events: [] as string[], closes: 0 }
  const outcome = await runEventStream({
    signal: ending.signal,
    open: async ({ lastEventId }) => {
      seen.ids.push(lastEventId)
      const opening = openings.shift()
      if (opening === undefined) ending.abort()
      if (opening === undefined || opening instanceof Error) throw opening
      return typeof opening === 'function' ? opening(ending.signal) : new Response(opening)
    },
    wait: async (milliseconds) => void seen.waits.push(milliseconds),
    onEvent: ({ data }: EventStreamMessage) => seen.events.push(data),
    onClose: () => (seen.closes += 1),
    ...options,
  }).catch((error: unknown) => error)
  return { ...seen, outcome }
}

const refusal = (status: number) => new ApiError({ status, code: `http.${status}` })

test('reopens a stream that ended and resumes after its last whole event', async () => {
  const pieces = ['id: 5\ndata: two\n\nid: 6\ndata: lost']
  const broken = () =>
    new Response(
      new ReadableStream({
        pull(controller) {
          const piece = pieces.shift()
          if (piece) controller.enqueue(new TextEncoder().encode(piece))
          else controller.error(new TypeError('terminated'))
        },
      }),
    )
  const run = await runOver(['id: 4\ndata: one\n\n', broken, 'data: three\n\n'])

  expect(run.outcome).toBeUndefined()
  expect(run.events).toEqual(['one', 'two', 'three'])
  expect(run.ids).toEqual([undefined, '4', '5', '5'])
  expect(run.waits).toEqual([1_000, 1_000, 1_000])
  expect(run.closes).toBe(3)
})

test('waits longer after every failed opening and starts anew once one opened', async () => {
  const failures = Array.from({ length: 6 }, () => refusal(503))
  const run = await runOver([...failures, 'data: up\n\n', refusal(0), refusal(429)])

  expect(run.waits).toEqual([1_000, 2_000, 5_000, 10_000, 30_000, 30_000, 1_000, 2_000, 5_000])
  expect(run.outcome).toBeUndefined()
})

test.each([refusal(401), refusal(404), new TypeError('a fault of ours')])(
  'a lasting refusal ends the run: %s',
  async (failure) => {
    expect(await runOver([failure, 'data: never\n\n'])).toMatchObject({
      outcome: failure,
      waits: [],
      events: [],
    })
  },
)

test('a single stream ends with its run, and a break in it is a failure', async () => {
  const once = { shouldReconnect: false }
  expect(await runOver(['data: turn\n\n', 'data: never\n\n'], once)).toMatchObject({
    events: ['turn'],
    outcome: undefined,
  })
  const cut = () => new Response(new ReadableStream({ pull: (c) => c.error(new TypeError('cut')) }))
  expect(await runOver([cut], once)).toMatchObject({
    outcome: { name: 'ApiError', status: 0, code: 'network' },
  })
  expect(await runOver([refusal(503)], once)).toMatchObject({ outcome: { status: 503 } })
})

test('a listener that fails leaves no connection open', async () => {
  let isCancelled = false
  const endless = () =>
    new Response(
      new ReadableStream({
        pull: (controller) => controller.enqueue(new TextEncoder().encode('data: one\n\n')),
        cancel: () => void (isCancelled = true),
      }),
    )
  const onEvent = () => {
    throw new TypeError('a fault of ours')
  }
  expect(await runOver([endless], { onEvent })).toMatchObject({ closes: 1, outcome: undefined })
  expect(isCancelled).toBe(true)
})

test('an abort while reading ends the run without an error', async () => {
  const leaving = new AbortController()
  const open = async () => {
    queueMicrotask(() => leaving.abort())
    return new Response(new ReadableStream())
  }
  await expect(
    runEventStream({ open, signal: leaving.signal, onEvent: () => {} }),
  ).resolves.toBeUndefined()
})
