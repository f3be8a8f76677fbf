/*
 * Feeds hand-built pass results and commands to an intent store and checks what its listeners and
 * readers see. No canvas, clock or loop takes part, because the store works out its state as soon
 * as `update`, `fail` or a command is called. Within a test the order of calls matters, as each
 * step builds on what the last one left.
 */
import { seconds } from '@kavrix/editor-document/testing'
import { expect, test, vi } from 'vitest'

import { createPreviewIntentStore } from './intent-store.ts'
import type { PreviewIssue, PreviewPassResult } from './playback-intent.ts'

const playingAt = (time: number, errors: PreviewIssue[] = []): PreviewPassResult => {
  const ticks = seconds(time)
  const flags = { ended: false, catchingUp: false, waitingForOutput: false }
  return {
    playback: { ticks, playheadTicks: ticks, status: 'playing', errors: [], ...flags },
    picture: { ready: true, errors },
    errors,
  }
}

test('listeners hear of changes only, and the state stays one object while time moves', () => {
  const store = createPreviewIntentStore()
  store.setPlaying(true)
  expect(store.getState().isBuffering).toBe(true)
  store.update(playingAt(1))
  const state = store.getState()
  const listener = vi.fn()
  store.subscribe(listener)
  // Moving from 1 s to 2 s notifies once; the repeat changes neither time nor state, so nobody
  // hears of it.
  store.update(playingAt(2))
  store.update(playingAt(2))
  expect(listener).toHaveBeenCalledOnce()
  expect(store.getState()).toBe(state)
  expect(store.getObservation()).toMatchObject({ time: 2, playing: true, isBuffering: false })
})

test('a failure outranks issues; a command clears it, and a seek the last result too', () => {
  const store = createPreviewIntentStore()
  const issue = { code: 'font-load', message: 'offline', cause: new Error(), retryable: true }
  store.update(playingAt(1, [issue]))
  expect(store.getState()).toMatchObject({ error: 'font-load: offline', retrying: true })
  store.fail('broken')
  expect(store.getState()).toMatchObject({ error: 'broken', retrying: false })
  store.setPlaying(false)
  expect(store.getObservation()).toMatchObject({ time: 1, error: 'font-load: offline' })
  // The seek drops the result together with its issue, so the time comes from the position asked
  // for until another pass reports.
  store.setPosition(seconds(3), false)
  expect(store.getObservation()).toMatchObject({ time: 3, ready: false })
  expect(store.getState().error).toBeUndefined()
})
