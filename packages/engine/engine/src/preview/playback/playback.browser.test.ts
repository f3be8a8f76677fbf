import { image, seconds } from '@kavrix/editor-document/testing'
import { expect, onTestFinished, test } from 'vitest'

import { createAudioTransport, isDecoderWorkerLoading } from '../../audio/index.ts'
import type { CompositionSnapshot } from '../../planning/index.ts'
import { onTraceBreach } from '../../trace/index.ts'
import type { TraceBreach } from '../../trace/index.ts'
import { createPreviewIntentStore } from '../intent/index.ts'
import { beginPreviewPass, disposePreviewRuntime, endPreviewPass } from '../passes.ts'
import { createPreviewRuntime } from '../runtime/index.ts'
import type { PreviewRuntimeOptions } from '../runtime/index.ts'
import { filmClip, lostClip, snapshotOf } from '../testing/film-snapshots.ts'
import { createPlayback, preparePlaybackAudio, updatePlayback } from './index.ts'

const FRAME = seconds(1 / 30)

/** Gives the project its length; before it there is nothing to wait for. */
const farEnd = image('end', 20, 1, { image: { assetId: 'lost' } })

const soundClip = () => {
  const { id, startTicks, durationTicks, contentInTicks } = filmClip('a', 0, 2)
  const sound = { kind: 'audio', audio: { assetId: 'film' } } as const
  return { id, startTicks, durationTicks, contentInTicks, ...sound }
}

/** A playback whose passes happen at the times that the test names. */
const scripted = (snapshot: CompositionSnapshot, options?: PreviewRuntimeOptions) => {
  const runtime = createPreviewRuntime(options)
  const playback = createPlayback(runtime, 'test')
  const store = createPreviewIntentStore()
  const breaches: TraceBreach[] = []
  onTestFinished(onTraceBreach((breach) => breaches.push(breach)))
  onTestFinished(() => disposePreviewRuntime(runtime))
  const at = (now: number) => {
    beginPreviewPass(runtime, { now })
    try {
      return updatePlayback(runtime, playback, { snapshot, intent: store.getIntent() })
    } finally {
      endPreviewPass(runtime)
    }
  }
  store.setPlaying(true)
  return { runtime, playback, store, breaches, at }
}

test.each([60, 120])(
  'at %i Hz every frame is shown equally long, despite jitter',
  async (hertz) => {
    const { at } = scripted(await snapshotOf(farEnd))
    const shown = Array.from({ length: hertz * 3 }, (_, index) => {
      return at((index * 1000) / hertz + (index % 3) * 0.4).ticks / FRAME
    })
    const runs = Map.groupBy(shown.slice(hertz), (frame) => frame)
    const lengths = [...runs.values()].slice(1, -1).map(({ length }) => length)
    expect(new Set(lengths)).toEqual(new Set([hertz / 30]))
    expect(shown.at(-1)).toBeGreaterThanOrEqual(89)
  },
)

test('a pause lands on a frame, and only a seek moves the sound', async () => {
  const { at, store, playback } = scripted(await snapshotOf(farEnd))
  for (const now of [0, 17, 33, 50, 67]) at(now)
  const generation = playback.audioPositionGeneration
  store.setPlaying(false)
  expect(at(110)).toMatchObject({ status: 'paused', playheadTicks: 3 * FRAME })
  expect(playback.audioPositionGeneration).toBe(generation)
  store.setPosition(seconds(5), true)
  expect(at(500)).toMatchObject({ status: 'playing', ticks: seconds(5) })
  expect(playback.audioPositionGeneration).toBe(generation + 1)
})

test('a frame that does not come gets a grace, then a hold, then counts as a stall', async () => {
  const { at, breaches } = scripted(await snapshotOf(lostClip('lost', 1, 10)))
  at(0)
  expect(at(1100)).toMatchObject({ status: 'playing', catchingUp: true })
  expect(at(1349).status).toBe('playing')
  expect(at(1350)).toMatchObject({ status: 'buffering', playheadTicks: seconds(1.35) })
  expect(at(6349)).toMatchObject({ playheadTicks: seconds(1.35), errors: [] })
  const [stall] = at(6350).errors
  expect(stall?.message).toContain('5000 ms while buffering: waiting for media lost of lost: gone')
  expect(at(7000).errors[0]).toBe(stall)
  expect(breaches.map(({ code, data }) => [code, data.assetId])).toEqual([
    ['transport.BUFFER_HOLD_BEGIN', 'lost'],
    ['transport.PLAYBACK_STALLED', 'lost'],
  ])
})

test('a pause during a hold lands on a frame too', async () => {
  const { at, store } = scripted(await snapshotOf(lostClip('lost', 1, 10)))
  for (const now of [0, 1100, 1350, 1400]) at(now)
  store.setPlaying(false)
  expect(at(1420)).toMatchObject({ status: 'paused', playheadTicks: 40 * FRAME })
})

test('sound that was never unlocked keeps a playback buffering', async () => {
  const { at } = scripted(await snapshotOf(soundClip()))
  expect(at(0).status).toBe('buffering')
  expect(at(5000).errors[0]?.message).toContain('waiting for audio not unlocked')
})

test('sound whose code is still loading is no stall', async () => {
  const output = { ...createAudioTransport(), preparePlayers: () => new Promise<void>(() => {}) }
  const snapshot = await snapshotOf(soundClip())
  const host = { audioOutput: () => output, presentRefreshes: 1 }
  const { at, runtime, playback } = scripted(snapshot, { host })
  await preparePlaybackAudio(runtime, playback, snapshot)
  await expect.poll(isDecoderWorkerLoading).toBe(false)
  for (const now of [0, 4000, 12_000]) {
    expect(at(now)).toMatchObject({ status: 'buffering', errors: [] })
  }
})

test('a playback that a pass leaves out is stopped where it was', async () => {
  const { at, runtime, playback } = scripted(await snapshotOf(farEnd))
  at(0)
  beginPreviewPass(runtime, { now: 500 })
  endPreviewPass(runtime)
  expect(playback).toMatchObject({ status: 'paused', active: false, playheadTicks: seconds(0.5) })
})
