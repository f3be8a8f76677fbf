/*
 * Runs the recorder, the camera and the gestures in a real browser, with real streams recorded
 * into files. The helper `open` wires a recorder to a preview and a replaceable `getUserMedia`, so
 * a test can script refusals and late answers. Recording is asynchronous, so the tests tap and
 * then poll the mirrored state until it shows the expected step.
 */
import { expect, onTestFinished, test, vi } from 'vitest'

import { readBlobDuration } from '../../features/capture/index.ts'
import { cutSegment } from '../record-button/cut-segment.ts'
import { createCameraGestures } from './camera-gestures.ts'
import { createMobileRecorder, type MobileScene, OPENING_STATE } from './mobile-recorder.ts'
import { createPhoneCamera, type GetUserMedia } from './phone-camera.ts'

const smallCamera = () =>
  navigator.mediaDevices.getUserMedia({ video: { width: 160, height: 90 }, audio: true })

/**
 * Creating the recorder already asks for the camera, so the first call of `getUserMedia` happens
 * before this returns.
 */
function open(getUserMedia: GetUserMedia) {
  const preview = document.body.appendChild(
    Object.assign(document.createElement('video'), { muted: true }),
  )
  const camera = createPhoneCamera(preview, getUserMedia)
  // A copy, because `onChange` assigns into it; writing to the shared constant would carry one
  // test's state into the next.
  const state = { ...OPENING_STATE }
  const onFinished = vi.fn<(scenes: MobileScene[]) => void>()
  const onCameraGone = vi.fn<(issue: string) => void>()
  const recorder = createMobileRecorder({
    camera,
    onChange: (next) => Object.assign(state, next),
    onFinished,
    onStartFailure: (error) => expect.unreachable(String(error)),
    onCameraGone,
    // Resolves at once, which spares a test the three countdown steps of 900 ms and the delay
    // before a pause.
    wait: async () => {},
  })
  onTestFinished(() => {
    recorder.dispose()
    preview.remove()
  })
  return { camera, state, recorder, onFinished, onCameraGone }
}

test('finishing waits for the running scene, which can then be cut', async () => {
  const { camera, state, recorder, onFinished } = open(smallCamera)
  await expect.poll(() => camera.canvas.width).toBe(160)
  recorder.handleRecordTap()
  await expect.poll(() => state.elapsed).toBeGreaterThan(0)
  recorder.handleRecordTap()
  // The tap before has set `isStopping`, so this one must be ignored; the single scene expected
  // next depends on that.
  recorder.handleRecordTap()
  await expect.poll(() => state).toMatchObject({ isRecording: false, scenes: [{}] })
  recorder.deleteLastScene()
  recorder.handleRecordTap()
  // The clock rounds, so a value above 2 means at least 2.5 seconds were filmed. That leaves room
  // for the cut from 0.5 to 1.5 seconds.
  await expect.poll(() => state.elapsed).toBeGreaterThan(2)
  // Two calls at once must deliver once: the first sets `isOver` before it waits, and the second
  // returns on seeing it.
  await Promise.all([recorder.finish(), recorder.finish()])

  expect(onFinished).toHaveBeenCalledExactlyOnceWith([expect.anything()])
  const { blob, mimeType } = state.scenes[0]!
  const take = new File([blob], 'recording-1.webm', { type: mimeType })
  const cut = await cutSegment(take, { trimStart: 0.5, duration: 1 })
  // How long a frame stays depends on the camera, which stutters on a busy machine.
  const lengths = await Promise.all(
    [cut, take].map((file) => readBlobDuration(file, Number.NaN, 60_000)),
  )
  expect(lengths[0]).toBeLessThan(lengths[1]!)
})

test('an unplugged camera ends the scene, which stays while the camera is asked for again', async () => {
  const first = smallCamera()
  // Taken in order: the first opening, the failed attempt after the loss, and the one that the
  // next tap asks for.
  const answers = [
    () => first,
    () => Promise.reject(new DOMException('', 'NotFoundError')),
    smallCamera,
  ]
  const { camera, state, recorder, onCameraGone } = open(() => answers.shift()!())
  await expect.poll(() => camera.canvas.width).toBe(160)
  recorder.handleRecordTap()
  await expect.poll(() => state.elapsed).toBeGreaterThan(0)
  for (const track of (await first).getTracks()) {
    // Stopping a track from script fires no `ended` event, so it is dispatched by hand. Both
    // tracks send it, yet a single recovery may follow.
    track.stop()
    track.dispatchEvent(new Event('ended'))
  }
  await expect.poll(() => onCameraGone.mock.calls).toEqual([['unavailable']])
  expect(state).toMatchObject({ isRecording: false, scenes: [{}], cameraError: null })

  recorder.handleRecordTap()
  await expect.poll(() => state.streamsReady).toBe(true)
  // One live track shows that the ended microphone track was replaced and not merely joined by the
  // new one.
  expect(camera.sound().map(({ readyState }) => readyState)).toEqual(['live'])
  recorder.handleRecordTap()
  await expect.poll(() => state.elapsed).toBeGreaterThan(0)
  recorder.handleRecordTap()
  await expect.poll(() => state.scenes.length).toBe(2)
})

test('a refusal is told, and a camera that opens too late is switched off', async () => {
  const { state } = open(() => Promise.reject(new DOMException('', 'NotAllowedError')))
  await expect.poll(() => state.cameraError).toBe('denied')

  const late = smallCamera()
  // Disposed before the stream arrives, so the camera has to stop the tracks when they come.
  open(() => late).recorder.dispose()
  const tracks = (await late).getTracks()
  await expect.poll(() => tracks.map(({ readyState }) => readyState)).toEqual(['ended', 'ended'])
})

test('two near taps flip, and a pinch zooms without counting as a tap', () => {
  const gestures = createCameraGestures()
  const touch = (clientX: number, timeStamp: number, pointerId = 1) => ({
    pointerId,
    clientX,
    clientY: 0,
    timeStamp,
  })
  // The second tap comes 350 ms after the first, the third lands 50 pixels away, and neither
  // flips. The fourth is 100 ms and 10 pixels from the third and does. The fifth is just as near
  // but returns false, since a flip uses up its taps.
  const taps = [touch(0, 0), touch(0, 350), touch(50, 400), touch(60, 500), touch(60, 600)]
  expect(taps.map((tap) => gestures.press(tap, 1))).toEqual([false, false, false, true, false])
  expect(gestures.press(touch(80, 610, 2), 1.2)).toBe(false)
  // The fingers were 20 pixels apart, at 60 and 80, and are now 40 apart, so the zoom of 1.2
  // doubles to 2.4.
  expect(gestures.move(touch(100, 620, 2))).toBe(2.4)
})
