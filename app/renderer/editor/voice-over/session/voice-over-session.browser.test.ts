/*
 * Tests whole takes in a browser, with real recorders and streams but a fake preview and an
 * in-memory document. openSession builds the session and hands back observe, which moves the fake
 * playhead and wakes the listeners, beside the files, reports and streams collected on the way. A
 * test toggles recording, plays the preview's part through observe, and then checks the clips, the
 * reports and whether the devices were let go. The last test covers the choice of a row alone.
 */
import { allLayers, type Composition, type TimelineItem } from '@kavrix/editor-document'
import { audio, project, seconds, text, video } from '@kavrix/editor-document/testing'
import type { OpenedMedia } from '@kavrix/engine'
import { IDLE_PLAYBACK_STATE } from '@kavrix/engine/playback'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import type { GetUserMedia } from './take-devices.ts'
import { takeLaneRow } from './take-lane.ts'
import { createVoiceOverSession } from './voice-over-session.ts'

// Sessions write their settings to localStorage, so one test's camera or countdown choice would
// otherwise reach the next.
beforeEach(() => localStorage.removeItem('voice-over-settings'))

const openDevice: GetUserMedia = (wish) => navigator.mediaDevices.getUserMedia(wish)

/** A session over real devices and a preview whose playhead the test moves. */
function openSession(getUserMedia = openDevice) {
  let document: Composition = project({ main: [video('film', 0, 60)] })
  // The playhead stands at 2 s, which is why the takes below start at seconds(2).
  let observation = { ...IDLE_PLAYBACK_STATE, ready: true, time: 2 }
  const listeners = new Set<() => void>()
  // Listeners run synchronously, so the session has reacted by the time this returns.
  const observe = (change: Partial<typeof observation>) => {
    observation = { ...observation, ...change }
    for (const listener of listeners) listener()
  }
  const files: File[] = []
  const reports: string[] = []
  const streams: MediaStream[] = []
  const session = createVoiceOverSession({
    projectKey: 'test',
    // push returns the new length, so the index less one is the stream just added. Every opened
    // stream is kept, to check later that it was stopped.
    getUserMedia: async (wish) => streams[streams.push(await getUserMedia(wish)) - 1]!,
    getProject: () => document,
    apply: (edit) => void (document = edit(document).project),
    // The first file becomes take-1, the one id that getMedia below knows.
    record: async (file) => `take-${files.push(file)}`,
    getEditor: () => ({
      getState: () => observation,
      getObservation: () => observation,
      getMedia: () => new Map([['take-1', { video: { width: 1280, height: 720 } } as OpenedMedia]]),
      play: async () => observe({ isPlayRequested: true }),
      pause: async () => observe({ isPlayRequested: false, playing: false }),
      subscribe(listener) {
        listeners.add(listener)
        return () => listeners.delete(listener)
      },
    }),
  })
  onTestFinished(session.dispose)
  const report = (code: string) => void reports.push(code)
  return {
    session,
    observe,
    files,
    reports,
    streams,
    report,
    toggle: () => session.toggleRecording(report),
    phase: () => session.getState().phase,
    levels: () => session.getState().liveWave.length,
    replaceProject: (next: Composition) => void (document = next),
    takes: () =>
      allLayers(document).flatMap(({ id, clips }): TimelineItem[] => (id === 'main' ? [] : clips)),
  }
}

test('a voice take waits and ends with the preview, and becomes a clip of sound', async () => {
  const { observe, toggle, phase, levels, takes, files, streams } = openSession()
  using pause = vi.spyOn(MediaRecorder.prototype, 'pause')
  // Resolves once the take is recording; the preview's own changes are played by hand afterwards.
  await toggle()
  observe({ playing: true })
  observe({ playing: false, isBuffering: true })
  expect(phase()).toBe('recording')
  // The spy holds the recorder itself, so its state is read live here: one pause call, and the
  // recorder is still paused.
  expect(pause.mock.contexts).toMatchObject([{ state: 'paused' }])
  observe({ playing: true, isBuffering: false })
  await expect.poll(levels).toBeGreaterThan(40)
  // The preview stops by itself, without a second toggle, so the end has to be polled for.
  observe({ time: 2.51, playing: false, isPlayRequested: false })
  await expect.poll(phase).toBe('idle')

  expect(takes()).toMatchObject([
    { kind: 'audio', startTicks: seconds(2), durationTicks: seconds(0.5) },
  ])
  expect(files[0]!.name).toMatch(/^voice-over-[\dT-]+Z\.wav$/)
  const sound = await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(
    await files[0]!.arrayBuffer(),
  )
  // The file holds the full 0.51 s the playhead moved, while the clip above is 0.5 s long.
  expect(sound.duration).toBeCloseTo(0.51)
  expect(streams.some(({ active }) => active)).toBe(false)
})

test('a take still lands when its row is undone while it is processed', async () => {
  const { session, observe, toggle, phase, levels, takes, replaceProject } = openSession()
  // The song ends at 1 s, so its row is free for a take at 2 s and is the one first chosen.
  const rows = { main: [video('film', 0, 60)] }
  replaceProject(project({ ...rows, sound: [audio('song', 0, 1)] }))
  // The row vanishes inside the very store change that announces processing, after stop chose it
  // and before the clip is applied. The edit has to look for a row again.
  session.subscribe(() => phase() === 'processing' && replaceProject(project(rows)))
  await toggle()
  observe({ playing: true })
  await expect.poll(levels).toBeGreaterThan(10)
  observe({ time: 2.4 })
  // This toggle stops the take and resolves only after the clip is placed, so no polling is
  // needed.
  await toggle()
  expect(takes()).toMatchObject([{ kind: 'audio', startTicks: seconds(2) }])
})

test('a camera take skips its lead, takes the chosen shape, and outlasts the panel', async () => {
  const { session, observe, toggle, report, levels, takes, streams } = openSession()
  session.updateSettings({ source: 'camera', cameraShape: 'square' })
  session.openCamera(report)
  await toggle()
  // Levels gather while the preview is not yet playing, which gives the file a lead that the clip
  // must skip.
  await expect.poll(levels).toBeGreaterThan(10)
  observe({ playing: true })
  session.closeCamera()
  // Closing the panel's camera leaves the stream to the running take; the last check shows that it
  // stops once the take is over.
  expect(session.getState().cameraStream?.active).toBe(true)
  observe({ time: 3 })
  await toggle()

  const [clip] = takes()
  // A square from 1280 by 720 keeps 720 px of the width. The other 560 px are cut equally from
  // both sides, and 280 / 1280 is 0.21875.
  expect(clip).toMatchObject({
    kind: 'video',
    durationTicks: seconds(1),
    crop: { left: 0.21875, right: 0.21875, top: 0, bottom: 0 },
    transform: { width: 540, height: 540 },
    cornerRadius: [0.06, 0.06, 0.06, 0.06],
  })
  expect(clip?.kind === 'video' && clip.contentInTicks).toBeGreaterThanOrEqual(seconds(0.5))
  expect(streams.some(({ active }) => active)).toBe(false)
})

test('a cancelled take and one that is too short store nothing', async () => {
  const { session, observe, toggle, phase, files, reports, streams } = openSession()
  await toggle()
  // From 2 s to 2.29 s is 0.29 s, which is too short for a clip; the 0.4 s take above is long
  // enough.
  observe({ playing: true, time: 2.29 })
  await toggle()

  session.updateSettings({ countdownEnabled: true })
  // Toggles from within the store's own notification, one second into the countdown, which cancels
  // the take.
  session.subscribe(() => session.getState().countdown === 2 && void toggle())
  await toggle()

  // Only the short take is reported; cancelling is silent.
  expect({ phase: phase(), files, reports }).toEqual({
    phase: 'idle',
    files: [],
    reports: ['too_short'],
  })
  expect(streams.map(({ active }) => active)).toEqual([false, false])
})

test('a camera that opens after it was closed is stopped', async () => {
  const { session, report, streams } = openSession()
  session.updateSettings({ source: 'camera' })
  session.openCamera(report)
  // Comes before the device request has resolved, so the stream arrives when nobody wants it any
  // more.
  session.closeCamera()
  await expect.poll(() => streams.map(({ active }) => active)).toEqual([false])
  expect(session.getState().cameraStream).toBeUndefined()
})

test('a microphone that is gone is forgotten; a refused one is named until access comes', async () => {
  // Neither value can be used: no such device is plugged in, and star is not a camera shape. The
  // last check shows what replaces them.
  localStorage.setItem('voice-over-settings', '{"deviceId":"unplugged","cameraShape":"star"}')
  let isRefused = true
  const { session, toggle, phase, reports } = openSession((wish) =>
    isRefused ? Promise.reject(new DOMException('No', 'NotAllowedError')) : openDevice(wish),
  )
  await toggle()
  expect([phase(), session.getState().accessIssue, reports]).toEqual([
    'idle',
    'mic_denied',
    ['mic_denied'],
  ])

  isRefused = false
  await session.requestAccess('microphone')
  // The raised revision tells the panel to list and open its devices again.
  expect(session.getState()).toMatchObject({ accessIssue: undefined, devicesRevision: 1 })
  await toggle()
  expect(phase()).toBe('recording')
  const stored: unknown = JSON.parse(localStorage.getItem('voice-over-settings')!)
  expect(stored).toMatchObject({ deviceId: null, cameraShape: 'landscape' })
})

// Of the camera rows, lower is nearest the main row and is busy until 9 s, upper until 3 s. At 1 s
// both are busy and nothing lies beyond them; at 3 s upper is free past the busy lower; at 9 s
// lower itself is free. The voice take at 5 s shows that a clip may end exactly where the take
// starts.
test.each([
  ['voice', 1, undefined],
  ['voice', 5, 'sound'],
  ['camera', 1, undefined],
  ['camera', 3, 'upper'],
  ['camera', 9, 'lower'],
] as const)('a %s take at %d s lands on %s', (source, time, row) => {
  const rows = project({
    main: [video('film', 0, 60)],
    lower: [text('long', 0, 9)],
    upper: [text('short', 0, 3)],
    sound: [audio('song', 0, 5)],
  })
  expect(takeLaneRow(rows, source, seconds(time))).toBe(row)
})
