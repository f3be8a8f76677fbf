import { expect, onTestFinished, test } from 'vitest'

import { paintedDevices, paintedStream } from '../testing/painted-devices.ts'
import { createCanvasRecorder } from './canvas-recorder.ts'
import type { PendingSegment, RecordMode } from './recorder-state.ts'
import type { CaptureDevices } from './source-controls.ts'

function openRecorder(
  mode: RecordMode,
  devices: Partial<CaptureDevices> = {},
  { countdownStepMs = 0 } = {},
) {
  const streams: MediaStream[] = []
  const handed: [string, PendingSegment][] = []
  const losses: (boolean | 'microphone')[] = []
  const recorder = createCanvasRecorder({
    mode,
    orientation: 'landscape',
    countdownStepMs,
    devices: { ...paintedDevices(streams), ...devices },
    events: () => ({
      onSegmentComplete: (segment) => handed.push(['earlier', segment]),
      onComplete: (segment) => handed.push(['last', segment]),
      onStartFailure: (error) => expect.unreachable(String(error)),
      onCameraLost: (goesOn) => losses.push(goesOn),
      onMicrophoneLost: () => losses.push('microphone'),
    }),
  })
  onTestFinished(recorder.cleanup)

  async function recordAWhile(): Promise<void> {
    const before = recorder.getState().recordingTime
    await recorder.startRecording()
    await expect.poll(() => recorder.getState().recordingTime).toBeGreaterThan(before)
  }
  return { recorder, streams, handed, losses, recordAWhile }
}

/** To the nearest 50, which video compression does not disturb. */
function colourAt(picture: CanvasImageSource, x: number, y: number): number[] {
  const context = new OffscreenCanvas(320, 180).getContext('2d', { willReadFrequently: true })!
  context.drawImage(picture, 0, 0)
  return Array.from(
    context.getImageData(x, y, 1, 1).data.slice(0, 3),
    (value) => Math.round(value / 50) * 50,
  )
}

test('Done right after Pause still hands on the segment, in its true colours', async () => {
  const { recorder, handed, recordAWhile } = openRecorder('screen')
  await recorder.startStreams()
  await recordAWhile()
  recorder.pauseRecording()
  await recorder.stopRecording(() => expect.unreachable('the segment was dropped'))

  const video = Object.assign(document.createElement('video'), { muted: true, loop: true })
  video.src = URL.createObjectURL(handed[0]![1].blob)
  await video.play()
  await expect.poll(() => colourAt(video, 160, 90)).toEqual([0, 200, 0])
  video.pause()
})

test('a recorded screen that shows this window begins without the number of the countdown', async () => {
  const colours: string[] = []
  const { recorder, handed, recordAWhile } = openRecorder(
    'screen',
    { shareScreen: async () => paintedStream(() => colours.at(-1) ?? 'rgb(0 200 0)') },
    { countdownStepMs: 2000 },
  )
  // What a screen shows is always a little late.
  recorder.subscribe(() => {
    const colour = recorder.getState().countdown ? '#f00' : 'rgb(0 200 0)'
    setTimeout(() => colours.push(colour), 100)
  })
  await recorder.startStreams()
  await recordAWhile()
  await recorder.stopRecording(() => expect.unreachable('the segment was dropped'))
  expect(colours).toContain('#f00')

  const video = Object.assign(document.createElement('video'), { muted: true })
  video.src = URL.createObjectURL(handed[0]![1].blob)
  await new Promise((shown) => video.requestVideoFrameCallback(shown))
  expect([video.currentTime, colourAt(video, 160, 90)]).toEqual([0, [0, 200, 0]])
})

test('the clock follows a deleted and a rewound segment, and only the kept one is handed on', async () => {
  const { recorder, handed, recordAWhile } = openRecorder('camera')
  const recordAndPause = async () => {
    await recordAWhile()
    recorder.pauseRecording()
    await expect.poll(() => recorder.getState().pendingSegment).toBeDefined()
  }
  await recorder.startStreams()
  await recordAndPause()
  recorder.storeRewindTrim(4.6)
  expect(recorder.getState()).toMatchObject({ recordingTime: 5, pendingSegment: undefined })
  await recordAndPause()
  recorder.discardRecording()
  expect(recorder.getState().recordingTime).toBe(5)

  await new Promise<void>((resolve) => void recorder.stopRecording(resolve))
  expect(handed.map(([which]) => which)).toEqual(['earlier'])
})

test('the mirrored camera lies over the screen, and takes over when the share ends', async () => {
  const { recorder, streams, recordAWhile } = openRecorder('screen_cam')
  const background = { type: 'color', value: '#fff' } as const
  recorder.setLook({ layout: 'split_h', swapped: false, background })
  await recorder.startStreams()
  const colours = () => [
    colourAt(recorder.canvas, 80, 10),
    colourAt(recorder.canvas, 80, 90),
    colourAt(recorder.canvas, 300, 90),
  ]
  await expect.poll(colours).toEqual([
    [250, 250, 250],
    [0, 200, 0],
    [250, 0, 0],
  ])

  await recordAWhile()
  const cameraAlone = [
    [0, 0, 250],
    [0, 0, 250],
    [250, 0, 0],
  ]
  streams[0]!.getTracks()[0]!.dispatchEvent(new Event('ended'))
  expect(colours()).toEqual(cameraAlone)
  recorder.setLook({ layout: 'solo_full', swapped: false, background })
  expect(recorder.getState()).toMatchObject({ phase: 'recording', screenActive: false })
  await expect.poll(colours).toEqual(cameraAlone)

  recorder.cleanup()
  expect(streams.some(({ active }) => active)).toBe(false)
})

test.for([
  ['camera', 'paused', false],
  ['screen_cam', 'recording', true],
] as const)('a camera that goes away leaves a %s recording %s', async ([mode, phase, goesOn]) => {
  const { recorder, streams, losses, recordAWhile } = openRecorder(mode)
  await recorder.startStreams()
  await recordAWhile()
  streams.at(-1)!.getVideoTracks()[0]!.dispatchEvent(new Event('ended'))
  await expect.poll(() => recorder.getState().phase).toBe(phase)
  expect(losses).toEqual([goesOn])
  expect(recorder.getState().pendingSegment !== undefined).toBe(!goesOn)
})

test('a microphone that goes away is told of, and the take goes on', async () => {
  const { recorder, streams, losses, recordAWhile } = openRecorder('camera')
  await recorder.startStreams()
  await recordAWhile()
  streams.at(-1)!.getAudioTracks()[0]!.dispatchEvent(new Event('ended'))
  await expect.poll(() => losses).toEqual(['microphone'])
  expect(recorder.getState()).toMatchObject({ phase: 'recording', camVisible: true })
})

test.for([true, false])(
  'a webcam that is plugged in again brings its microphone back, heard as before: %s',
  async (isHeard) => {
    const { recorder, streams } = openRecorder('camera')
    await recorder.startStreams()
    if (!isHeard) await recorder.toggleMic()
    for (const track of streams.at(-1)!.getTracks()) track.dispatchEvent(new Event('ended'))
    expect(recorder.getState()).toMatchObject({ camVisible: false, selectedMicId: undefined })
    await recorder.toggleCam()
    expect(recorder.getState()).toMatchObject({
      camVisible: true,
      micActive: isHeard,
      selectedMicId: expect.any(String),
    })
  },
)

test('a cancelled picker can be opened again; what arrives after leaving is stopped', async () => {
  const late = Promise.withResolvers<MediaStream>()
  const answers = [
    () => Promise.reject(new DOMException('No', 'NotAllowedError')),
    () => late.promise,
  ]
  const { recorder, streams } = openRecorder('screen_cam', {
    shareScreen: () => answers.shift()!(),
  })
  await recorder.startStreams()
  expect(recorder.getState().streamsReady).toBe(false)

  const asked = recorder.toggleScreen()
  recorder.cleanup()
  const screen = paintedStream('#000')
  late.resolve(screen)
  await asked
  expect([screen.active, answers, streams]).toEqual([false, [], []])
})

test('a microphone that is first allowed in mid-recording is heard', async () => {
  const { getUserMedia } = paintedDevices()
  const answers = [() => Promise.reject(new DOMException('No', 'NotAllowedError'))]
  const { recorder, handed, recordAWhile } = openRecorder('screen', {
    getUserMedia: (wish) => (answers.pop() ?? (() => getUserMedia(wish)))(),
  })
  await recorder.startStreams()
  expect(recorder.getState().micActive).toBe(false)
  await recordAWhile()
  await recorder.toggleMic()
  const allowedAt = recorder.getState().recordingTime
  await expect.poll(() => recorder.getState().recordingTime).toBeGreaterThan(allowedAt + 2)
  await recorder.stopRecording(() => expect.unreachable('the segment was dropped'))

  const file = await handed[0]![1].blob.arrayBuffer()
  const sound = await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(file)
  expect(sound.getChannelData(0).some((sample) => Math.abs(sample) > 0.01)).toBe(true)
})

test('a microphone chosen after the old one was unplugged is as open as it is shown', async () => {
  const { recorder, streams } = openRecorder('screen')
  await recorder.startStreams()
  const unplug = () => streams.at(-1)!.getTracks()[0]!.dispatchEvent(new Event('ended'))
  unplug()
  expect(recorder.getState().micActive).toBe(false)
  await recorder.switchMic('another')
  expect(recorder.getState().micActive).toBe(true)

  await recorder.toggleMic()
  unplug()
  await recorder.switchMic('a third')
  expect(recorder.getState().micActive).toBe(false)
})

test('a refused camera is named', async () => {
  const refuse = () => Promise.reject(new DOMException('No', 'NotAllowedError'))
  const { recorder } = openRecorder('camera', { getUserMedia: refuse })
  await recorder.startStreams()
  expect(recorder.getState()).toMatchObject({ streamsReady: false, cameraIssue: 'denied' })
})
