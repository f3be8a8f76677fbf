/*
 * Drives the hand-off bridge against a fake domain and a fake clock. The fake records each
 * subscription, closed hand-off and added source, so a test can play the service by calling the
 * recorded handlers. Timers are advanced asynchronously because creating a hand-off and converting
 * media both resolve through promises between the timers.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import type { Domain, UserEventsSubscription } from '../api/index.ts'
import { createMediaHandoffBridge, type MediaHandoffState } from './media-handoff-bridge.ts'

const START = Date.parse('2030-01-01T12:00:00Z')

beforeEach(() => vi.useFakeTimers({ now: START }))
afterEach(() => vi.useRealTimers())

const timeIn = (milliseconds: number) => new Date(Date.now() + milliseconds).toISOString()

/**
 * Hand-offs are numbered code-1, code-2 and so on, and the code doubles as the hand-off id. By
 * default each lives ten minutes and is created without delay.
 */
function setUp({ expiresAt = () => timeIn(600_000), createDelayMs = 0 } = {}) {
  const closed: string[] = []
  const streams: UserEventsSubscription[] = []
  const added: unknown[] = []
  let created = 0
  let state: MediaHandoffState | undefined
  const mediaContext = {
    createHandoff: async () => {
      created += 1
      const code = `code-${created}`
      if (createDelayMs) await new Promise((resolve) => setTimeout(resolve, createDelayMs))
      return { handoffId: code, code, expiresAt: expiresAt() }
    },
    closeHandoff: async (id: string) => void closed.push(id),
  }
  const usersContext = {
    events: (subscription: UserEventsSubscription) => {
      streams.push(subscription)
      // Stays pending until the bridge aborts, as a stream that remains open would.
      return new Promise<void>((resolve) =>
        subscription.signal.addEventListener('abort', () => resolve()),
      )
    },
  }
  const bridge = createMediaHandoffBridge({
    domain: {
      getMediaContext: () => mediaContext,
      getUsersContext: () => usersContext,
    } as unknown as Domain,
    onStateChange: (next) => {
      state = next
    },
    onMediaAdded: (source) => added.push(source),
  })
  return { bridge, closed, streams, added, current: () => state, created: () => created }
}

test('hands on each playable media of the hand-off once', async () => {
  const { bridge, streams, added, current } = setUp()
  bridge.open()
  await vi.advanceTimersByTimeAsync(0)
  streams[0]!.onOpen?.()
  expect(current()).toMatchObject({ bridgeId: 'code-1', isConnected: true })

  const data = {
    mediaId: 'm1',
    handoffId: 'code-1',
    playable: true,
    status: 'READY',
    contentKind: 'GIF',
    url: 'https://storage.example/m1',
    version: 1,
  } as const
  const send = (fields: object) =>
    streams[0]!.onEvent({ type: 'media.updated', data: { ...data, ...fields } })
  // The first three events are each refused for one reason: not playable, another hand-off, a
  // document. The fourth passes, and the fifth repeats its media id, so a single source is added,
  // with GIF turned into IMAGE.
  send({ playable: false })
  send({ handoffId: 'another' })
  send({ contentKind: 'DOCUMENT' })
  send({})
  send({})
  await vi.advanceTimersByTimeAsync(0)
  expect(added).toEqual([
    { id: 'm1', hash: 'm1', url: data.url, category: 'IMAGE', fileName: null },
  ])
})

test('renews an expired hand-off and closes the old one', async () => {
  const { bridge, closed, streams, current } = setUp()
  bridge.open()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(current()?.bridgeId).toBe('code-2')
  expect(closed).toEqual(['code-1'])
  expect(streams[0]!.signal.aborted).toBe(true)
})

test.each([
  ['the clock runs ahead', () => timeIn(-3_600_000)],
  ['the time cannot be read', () => 'soon'],
])('does not flood the service with renewals when %s', async (_reason, expiresAt) => {
  const { bridge, created } = setUp({ expiresAt })
  bridge.open()
  // The first hand-off ends at once and its renewal lives 30 seconds, so two exist at 29 seconds.
  // Further renewals at 30 and 60 seconds make four by 89 seconds; the next would come at 90.
  await vi.advanceTimersByTimeAsync(29_000)
  expect(created()).toBe(2)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(created()).toBe(4)
})

test('closes a hand-off that arrives after it was given up', async () => {
  const { bridge, closed, current } = setUp({ createDelayMs: 50 })
  bridge.open()
  // Closes while creation is still pending, so the bridge knows no id to close until the answer
  // arrives.
  bridge.close()
  await vi.advanceTimersByTimeAsync(50)
  expect(closed).toEqual(['code-1'])
  expect(current()?.bridgeId).toBeNull()
})
