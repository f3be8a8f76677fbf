/*
 * Runs the whole preview in a real browser on a film whose frames carry their own number, so a
 * test can read from the pixels which frame was drawn. `openPreview` gives each test a source that
 * it can edit, a store to watch and a canvas as output. The film has 30 frames a second, so an
 * expected number is its content time times 30. Playback and recovery take real time, hence the
 * polling.
 */
import { frameNumberOf } from '@kavrix/desktop-media/testing/frame-number'
import { seconds } from '@kavrix/editor-document/testing'
import { expect, onTestFinished, test, vi } from 'vitest'

import type { VideoAsset } from '../../containers/index.ts'
import { collectCacheUsage } from '../../device/index.ts'
import type { CompositionSnapshot } from '../../planning/index.ts'
import {
  createPreviewIntentStore,
  PreviewDisposedError,
  SupersededIntentError,
} from '../intent/index.ts'
import type { PreviewRuntimeOptions } from '../runtime/index.ts'
import { filmClip, lostClip, SIZE, snapshotOf } from '../testing/film-snapshots.ts'
import { createNativePreview } from './create-native-preview.ts'
import type { PreviewPixels } from './native-preview.ts'
import { isMissingMediaFailure } from './readiness.ts'

const numberIn = ({ rgba, ...size }: PreviewPixels) => frameNumberOf({ data: rgba, ...size })

const usageOf = (name: string) => collectCacheUsage().find(({ cache }) => cache === name)

/**
 * The source holds one listener, which is enough for the one preview that subscribes to it.
 */
const openPreview = (first: CompositionSnapshot, options?: PreviewRuntimeOptions) => {
  let snapshot = first
  let revision = 0
  let onChange = () => {}
  const source = {
    getSnapshot: () => snapshot,
    getRevision: () => revision,
    subscribe: (listener: () => void) => ((onChange = listener), () => {}),
  }
  const store = createPreviewIntentStore()
  const preview = createNativePreview(source, store, {}, options)
  onTestFinished(preview.dispose)
  preview.setOutput(document.createElement('canvas'))
  // The revision must rise before the listener is called, since the preview ignores a notice whose
  // revision it knows.
  const edit = (next: CompositionSnapshot) => {
    snapshot = next
    revision += 1
    onChange()
  }
  return { preview, store, edit }
}

test('a seek shows the exact frame, upright, on either side of a cut', async () => {
  // Clip b starts at 1 s but shows the film from 3 s on. Time 1 is therefore frame 90, and 59/30
  // is 3 + 29/30 s into the film, frame 119.
  const second = filmClip('b', 1, 1, { contentInTicks: seconds(3) })
  const { preview } = openPreview(await snapshotOf(filmClip('a', 0, 1), second))
  for (const [time, frame] of [
    [29 / 30, 29],
    [1, 90],
    [0.2, 6],
    [59 / 30, 119],
  ] as const) {
    await preview.seek(time)
    expect(numberIn(preview.frame())).toBe(frame)
  }
  // Two seconds is the end of the project, which already lies outside.
  await expect(preview.seek(2)).rejects.toThrow('Seek outside native project duration')
})

test('a wait ends with a newer command and with disposal, which frees the graphics', async () => {
  const { preview } = openPreview(await snapshotOf(filmClip('a', 0, 2)))
  // The handler is attached at once, because this seek is rejected while the newer one is still
  // being awaited.
  const older = preview.seek(1).catch((error: unknown) => error)
  await preview.seek(0.5)
  expect(await older).toBeInstanceOf(SupersededIntentError)
  const gl = preview.webgl()
  const last = preview.seek(1.5)
  preview.dispose()
  await expect(last).rejects.toBeInstanceOf(PreviewDisposedError)
  expect(gl?.isContextLost()).toBe(true)
  expect(usageOf('previewImages')).toBeUndefined()
})

test.each([
  ['without sound', undefined],
  ['with sound', { assetId: 'film' }],
])('plays %s, pauses on a frame, stops at the end and starts over', async (_, audio) => {
  const { preview, store } = openPreview(await snapshotOf(filmClip('a', 0, 2, { audio })))
  await preview.seek(0)
  const { presented, to } = await preview.playFor(0.3)
  expect(to).toBeGreaterThanOrEqual(0.3)
  // Equal to its sorted self: the presented times never run backwards.
  expect(presented).toEqual(presented.toSorted((a, b) => a - b))
  // Gives undefined for the silent run and 48,000 for the one with sound.
  expect(preview.audioOutput()?.sampleRate).toBe(audio && 48_000)
  const paused = preview.frame()
  expect(numberIn(paused)).toBeCloseTo(paused.time * 30)

  await preview.seek(1.8)
  await preview.play()
  // At the end the clock stands at 2 s, past the last frame, and the request to play is gone.
  await expect.poll(store.getObservation).toMatchObject({ time: 2, isPlayRequested: false })
  await preview.pause()
  const last = preview.frame()
  // Pausing there still shows a picture: frame 59, which starts at 59/30 s.
  expect([numberIn(last), last.time]).toEqual([59, 59 / 30])
  await preview.play()
  expect(store.getObservation()).toMatchObject({ time: 0, isPlayRequested: true })
})

test('a jump goes on playing where it lands, and starts nothing', async () => {
  const { preview, store } = openPreview(await snapshotOf(filmClip('a', 0, 600)))
  await preview.play()
  // Waits for playing itself, as the request alone is set before any sound or picture runs.
  await expect.poll(() => store.getState().playing).toBe(true)
  preview.jump(300)
  // Going beyond 300 proves that the clock still runs after landing.
  await expect.poll(() => store.getObservation().time).toBeGreaterThan(300)
  await preview.pause()
  preview.jump(10)
  await expect.poll(store.getObservation).toMatchObject({ time: 10, ready: true, playing: false })
})

test('sound that is added to a silent project while it plays is heard at once', async () => {
  const { preview, store, edit } = openPreview(await snapshotOf(filmClip('a', 0, 60)))
  await preview.play()
  await expect.poll(() => store.getState().playing).toBe(true)
  edit(await snapshotOf(filmClip('a', 0, 60, { audio: { assetId: 'film' } })))
  // Until the edit there is no audio output, so a sample rate can come only from the added sound.
  await expect.poll(() => preview.audioOutput()?.sampleRate).toBe(48_000)
  await expect.poll(store.getState).toMatchObject({ playing: true, isBuffering: false })
})

test('edits bring the playhead inside the project and never start playing', async () => {
  const { preview, store, edit } = openPreview(await snapshotOf(filmClip('a', 0, 0.2)))
  await preview.play()
  // Lets the short project end with the playhead at 0.2 s, before the edit makes it longer.
  await expect.poll(() => store.getResult()?.playback.ended).toBe(true)
  edit(await snapshotOf(filmClip('a', 0, 3)))
  // Frame 6 is 0.2 s times 30: the playhead stayed where it was. `frame` throws while the picture
  // is unready or playing, so it is called until it succeeds.
  expect(numberIn(await vi.waitFor(preview.frame, 60_000))).toBe(6)
  await preview.seek(2.5)
  edit(await snapshotOf(filmClip('a', 0, 1)))
  // Needs no polling, because the playhead is moved inside the notice of the edit.
  expect(store.getObservation().time).toBe(29 / 30)
})

test('a missing medium fails a seek and keeps the picture, or is left blank on request', async () => {
  const snapshot = await snapshotOf(filmClip('a', 0, 1), lostClip('b', 1, 1))
  const { preview, store } = openPreview(snapshot)
  await preview.seek(0.5)
  expect(isMissingMediaFailure(await preview.seek(1.5).catch((error: unknown) => error))).toBe(true)
  expect(store.getState().error).toBe('media-missing: Media lost of b could not be opened: gone')
  // The last good picture, from the seek to 0.5 s, is still the result after the failure.
  expect(store.getResult()?.picture?.image?.compositionTimeTicks).toBe(seconds(0.5))

  const tolerant = openPreview(snapshot, { blanksMissingMedia: true }).preview
  await tolerant.seek(1.5)
  expect(tolerant.frame().rgba.slice(0, 4)).toEqual(Uint8Array.of(255, 0, 0, 255))
})

test('a drive that was pulled out and put back is read again at the next command', async () => {
  const snapshot = await snapshotOf(filmClip('a', 0, 4, { audio: { assetId: 'film' } }))
  const film = snapshot.media.get('film') as VideoAsset
  let isAway = true
  // Looks at the flag on each call, so the drive comes and goes without an edit or a new snapshot.
  const read: VideoAsset['source']['read'] = (...given) =>
    isAway ? Promise.reject(new Error('gone')) : film.source.read(...given)
  const media = new Map([['film', { ...film, source: { ...film.source, read } }]])
  const { preview, store } = openPreview({ ...snapshot, media })
  await expect(preview.seek(1)).rejects.toThrow('gone')
  isAway = false
  // The same position as before, so a remembered failure would show here.
  await preview.seek(1)
  expect(numberIn(preview.frame())).toBe(30)

  isAway = true
  await preview.play()
  // With the drive away again, the sound is what fails, and the store names it.
  await expect.poll(() => store.getState().error).toContain('audio-playback')
  isAway = false
  await preview.seek(1)
  await preview.playFor(0.3)
  expect(store.getState().error).toBeUndefined()
})

test('draws again by itself after its context was lost', async () => {
  const { preview } = openPreview(await snapshotOf(filmClip('a', 0, 2)))
  await preview.seek(1)
  const lost = preview.webgl()
  lost?.getExtension('WEBGL_lose_context')?.loseContext()
  // A missing context also differs from the lost one, so the frame read below is the real proof of
  // recovery.
  await expect.poll(() => preview.webgl() !== lost).toBe(true)
  expect(numberIn(await vi.waitFor(preview.frame, 60_000))).toBe(30)
})

test('a pass that throws fails the store until the next command', async () => {
  const sound = await snapshotOf(filmClip('a', 0, 2))
  // The project still names the film while the media map is empty, which makes the pass itself
  // throw instead of reporting a missing medium.
  const { preview, edit } = openPreview({ ...sound, media: new Map() })
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => logged.mockRestore())
  await expect(preview.seek(0)).rejects.toThrow('Missing asset film')
  // The edit repairs the project, and the seek after it is the command that clears the failure.
  edit(sound)
  await preview.seek(1)
})

test('views show the playhead or a still, and equal stills share one cache entry', async () => {
  const snapshot = await snapshotOf(filmClip('a', 0, 3))
  const { preview } = openPreview(snapshot)
  const view = (id: string, stillAt: number | undefined, shown = snapshot) => {
    // A view without a time of its own follows the playhead.
    const time = stillAt === undefined ? 'playhead' : { stillTicks: seconds(stillAt), place: 0 }
    const output = new OffscreenCanvas(1, 1)
    preview.setView(id, { output, getSnapshot: () => shown, size: SIZE, time })
    return preview.readView(id).then(numberIn)
  }
  await preview.seek(1)
  // The playhead at 1 s gives frame 30, and the stills at 2 s and 0.5 s give 60 and 15.
  expect(await Promise.all([view('live', undefined), view('one', 2), view('two', 0.5)])).toEqual([
    30, 60, 15,
  ])
  // The cloned project is equal but not identical, so the cache can share the still only if it
  // goes by content.
  expect(await view('copy', 2, { ...snapshot, project: structuredClone(snapshot.project) })).toBe(
    60,
  )
  // Three stills were read but two are distinct, each 160 × 90 pixels of four bytes: 57,600 bytes,
  // or 115,200 together.
  expect(usageOf('previewStills')).toMatchObject({ entries: 2, bytes: 2 * 160 * 90 * 4 })

  // The read is still waiting when its view is removed, and must end with an error instead of
  // hanging.
  const removed = view('removed', 2.5)
  preview.setView('removed', undefined)
  await expect(removed).rejects.toBeInstanceOf(SupersededIntentError)
  expect(() => preview.setView('editor', undefined)).toThrow("editor is the editor's own preview")
})

test('stills give way to a playback that waits to start, until it stalls or pauses', async () => {
  // The medium of this clip cannot be opened, which keeps the playback from starting.
  const snapshot = await snapshotOf(lostClip('lost', 0, 1))
  const empty = await snapshotOf()
  const drawn: boolean[] = []
  const source = { getSnapshot: () => snapshot, getRevision: () => 0, subscribe: () => () => {} }
  const preview = createNativePreview(source, createPreviewIntentStore(), {
    // Collects the readiness of each drawing of a view, so the first entry and the last tell
    // whether it was held back and then released.
    onViewDrawn: (_, { ready }) => drawn.push(ready),
  })
  onTestFinished(preview.dispose)
  await preview.play()
  // It needs no source, so it would be ready in its first pass.
  const time = { stillTicks: 0, place: 0 }
  preview.setView('still', { output: new OffscreenCanvas(1, 1), getSnapshot: () => empty, time })
  // Held back although it needs nothing; after the pause the same still is drawn ready.
  await expect.poll(() => drawn[0]).toBe(false)
  await preview.pause()
  await expect.poll(() => drawn.at(-1)).toBe(true)
})
