/*
 * Tests the bridge on a runtime made by hand, which notes each request, answers from a table and
 * lets a test emit events as the main process would. No real IPC takes part, so the tests see just
 * what the bridge passes on and what it filters.
 */
import type { BridgeRuntime } from '@kavrix/desktop-shell'
import { expect, test } from 'vitest'

import { createDesktopBridge } from './bridge.ts'

type Receiver = (payload: unknown) => void

const createRuntime = (
  answers: Record<string, unknown> = { 'app:version': '0.1.8' },
  platform = 'linux',
) => {
  const invoked: unknown[][] = []
  const receivers: { channel: string; receiver: Receiver }[] = []
  const runtime: BridgeRuntime = {
    platform,
    invoke: (...request) => {
      invoked.push(request)
      return Promise.resolve(answers[request[0]] ?? [])
    },
    sendSynchronously: (channel) => answers[channel],
    on: (channel, receiver) => void receivers.push({ channel, receiver }),
    off(channel, receiver) {
      // Removes one entry at most, and only where channel and receiver both match. An unknown pair
      // changes nothing.
      const index = receivers.findIndex(
        (known) => known.channel === channel && known.receiver === receiver,
      )
      if (index !== -1) receivers.splice(index, 1)
    },
    exposeInPage: () => {},
  }
  const emit = (channel: string, payload: unknown): void => {
    for (const known of receivers) if (known.channel === channel) known.receiver(payload)
  }
  return { runtime, invoked, emit }
}

test('keeps sign-in codes for the first listener, and then gives each to all', () => {
  const { runtime, emit } = createRuntime()
  const { auth } = createDesktopBridge(runtime)
  const heard: string[] = []
  emit('auth:handoff', 'early')
  // Not a string, so the bridge drops it: it appears nowhere in what was heard.
  emit('auth:handoff', { code: 'forged' })
  const stopFirst = auth.onHandoff((code) => heard.push(`first ${code}`))
  const stopSecond = auth.onHandoff((code) => heard.push(`second ${code}`))
  emit('auth:handoff', 'now')
  stopFirst()
  stopSecond()
  // Nobody listens any more, so this code is kept again and goes to the third listener.
  emit('auth:handoff', 'late')
  auth.onHandoff((code) => heard.push(`third ${code}`))
  expect(heard).toEqual(['first early', 'first now', 'second now', 'third late'])
})

test('each subscription to an event ends by itself', () => {
  const { runtime, emit } = createRuntime()
  const { updates } = createDesktopBridge(runtime)
  let calls = 0
  const count = (): void => void calls++
  const stop = updates.onChange(count)
  // The same function subscribes twice and counts as two subscriptions, hence two calls for one
  // event.
  updates.onChange(count)
  emit('updates:change', { stage: 'checking' })
  expect(calls).toBe(2)
  stop()
  // The second stop must not end the other subscription: one more call brings the count from 2 to
  // 3.
  stop()
  emit('updates:change', { stage: 'checking' })
  expect(calls).toBe(3)
})

test('registers the page files that lie on disk, in one request', async () => {
  // The empty mark belongs to `memory.mp4`, which therefore has no part in the second request.
  const { runtime, invoked } = createRuntime({ 'media:mark': ['first', '', 'third'] })
  const { media } = createDesktopBridge(runtime)
  const files = ['a.mp4', 'memory.mp4', 'b.mp4'].map((name) => new File([], name))
  await media.register(files)
  expect(invoked).toEqual([
    ['media:mark', files],
    ['media:register', ['first', 'third']],
  ])
})

test('reads the fixed answers once, and runs on known systems only', () => {
  // Both answers have the wrong type: a number becomes an empty version, and anything but `true`
  // means no Google sign-in.
  const answers = { 'app:version': 7, 'auth:google-sign-in-available': 'yes' }
  const bridge = createDesktopBridge(createRuntime(answers).runtime)
  expect([bridge.appVersion, bridge.auth.canSignInWithGoogle]).toEqual(['', false])
  expect(() => createDesktopBridge(createRuntime({}, 'freebsd').runtime)).toThrow(
    'Kavrix does not run on freebsd',
  )
})
