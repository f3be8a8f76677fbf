/*
 * Encodes small grey videos into a file in memory and checks both what `encodeMp4` returns and how
 * the sink ended. `greyFrames` supplies a valid request, and each test overrides only the fields
 * it is about. `file.judge` reports on the finished file, while `file.endings` records a close or
 * the message of an abort, so a list with one entry also proves that the sink was ended just once.
 */
import { audio } from '@kavrix/editor-document/testing'
import { planAudio } from '@kavrix/engine/planning'
import { fixtures, openFile, smallProject } from '@kavrix/engine/testing'
import { expect, test } from 'vitest'

import { createMemoryFile } from '../testing/memory-file.ts'
import { encodeMp4 } from './encode-mp4.ts'
import type { Mp4EncodeRequest } from './encode-request.ts'

const song = await openFile('song', 'audio', await fixtures.soundFixture({ seconds: 20 }))
const audioPlan = planAudio(smallProject({ music: [audio('a', 0, 20)] }), new Map([song]))

const greyFrames = (
  fields: Pick<Mp4EncodeRequest, 'sink'> & Partial<Mp4EncodeRequest>,
): Mp4EncodeRequest => ({
  frameCount: 61,
  frameRate: 30,
  width: 32,
  height: 32,
  // NV12 takes one and a half bytes per pixel, so 32 x 32 needs 1024 + 512 = 1536. The value 128
  // in both planes gives a plain grey.
  renderFrame: async ({ timestamp, duration }) => {
    const layout = { format: 'NV12' as const, codedWidth: 32, codedHeight: 32 }
    return {
      frame: new VideoFrame(new Uint8Array(1536).fill(128), { ...layout, timestamp, duration }),
    }
  },
  ...fields,
})

test('key frames are counted from the first exported frame, and silence has no track', async () => {
  const file = createMemoryFile()
  const outcome = await encodeMp4(greyFrames({ sink: file.sink, startFrame: 30 }))
  expect(outcome).toMatchObject({
    frameCount: 61,
    bytesWritten: file.size(),
    audioCodec: undefined,
  })
  // Counted from frame 0 of the timeline, the second key frame would be at 30 instead of 60,
  // because the export starts at frame 30.
  expect(await file.judge()).toMatchObject({
    keyFrames: [0, 60],
    streams: [{ codec_name: 'h264', start_time: '0.000000' }],
    complaints: '',
  })
  expect(file.endings).toEqual(['closed'])
})

test('a file with sound grows while its frames are encoded', async () => {
  const file = createMemoryFile()
  let sizeBeforeLastFrame = 0
  // Each call overwrites the size, so what remains is the size at the last report. If the sound
  // were written only at the end, most of the file would still be absent then.
  const onProgress = () => (sizeBeforeLastFrame = file.size())
  // 600 frames at 30 a second last 20 seconds, as long as the song.
  await encodeMp4(greyFrames({ sink: file.sink, frameCount: 600, audioPlan, onProgress }))
  expect(sizeBeforeLastFrame).toBeGreaterThan(file.size() / 4)
  const { streams, complaints } = await file.judge()
  expect(complaints).toBe('')
  expect(Number(streams[1]!.duration)).toBeCloseTo(20, 0)
})

test('Opus comes with a warning', async () => {
  const file = createMemoryFile()
  // The second argument replaces the choice of the audio encoder, so the result does not depend on
  // the browser.
  const { warnings } = await encodeMp4(
    greyFrames({ sink: file.sink, audioPlan }),
    async () => 'opus',
  )
  expect(warnings).toEqual([
    { code: 'audio-codec-fallback', codec: 'opus', reason: 'aac-unsupported' },
  ])
  expect((await file.judge()).streams[1]).toMatchObject({ codec_name: 'opus', channels: 2 })
})

const failure = new Error('It broke')

// Each row breaks one step, through the sink or through the request. Sink methods fail in two
// ways, by a rejected promise or by a returned `error`, and both have to end in the same outcome.
test.for<[string, Partial<Mp4EncodeRequest['sink']>, Partial<Mp4EncodeRequest>, string]>([
  ['a write', { write: () => Promise.reject(failure) }, {}, 'It broke'],
  ['back-pressure', { backpressure: async () => ({ error: failure }) }, {}, 'It broke'],
  ['the close', { close: async () => ({ error: failure }) }, {}, 'It broke'],
  ['the renderer', {}, { renderFrame: async () => ({ error: failure }) }, 'It broke'],
  ['an odd size', {}, { width: 33 }, 'VideoEncoder does not support avc1.42001f at 33x32/30'],
])('a failure of %s is reported, and aborts the sink once', async ([, sink, fields, message]) => {
  const file = createMemoryFile()
  const outcome = await encodeMp4(greyFrames({ sink: { ...file.sink, ...sink }, ...fields }))
  expect(outcome).toMatchObject({ error: { message }, cancelled: undefined })
  expect(file.endings).toEqual([message])
})

test('a broken contract is thrown, after the sink was aborted', async () => {
  const file = createMemoryFile()
  // Neither closed nor failed: an answer the encoder cannot report as an outcome, so it rejects
  // instead.
  const sink = { ...file.sink, close: async () => ({ closed: false }) }
  await expect(encodeMp4(greyFrames({ sink }))).rejects.toThrow('returned no close outcome')
  expect(file.endings).toEqual(['Export did not complete'])
})

test('a cancel ends an export that waits for its sink', async () => {
  const file = createMemoryFile()
  const cancel = new AbortController()
  // This promise never settles, so only the cancel can end the wait. The abort is queued as a
  // microtask to come after the sink has been asked, when one frame is already counted.
  const backpressure = () => new Promise<never>(() => queueMicrotask(() => cancel.abort()))
  const sink = { ...file.sink, backpressure }
  const outcome = await encodeMp4(greyFrames({ sink, audioPlan, signal: cancel.signal }))
  expect(outcome).toMatchObject({ frameCount: 1, cancelled: true, error: undefined })
  expect(file.endings).toEqual(['Export cancelled'])
})
