/*
 * Encodes rendered frames and an optional sound plan into a fragmented MP4 that goes to a sink
 * while it is still being made. `encodeMp4` joins the caller's signal and the sink's failure into
 * one run, then hands a shared `Encoding` down through `encode`, `writeFile` and `encodeFrames`.
 * Those three answer true or false for whether they got through. The reason for a stop stays in
 * the run or the sink adapter, from which `encodeMp4` puts the outcome together. It aborts the
 * sink unless the sink was closed.
 */
import { frameDurationTicks } from '@kavrix/editor-document'
import { Mp4OutputFormat, Output, StreamTarget, type StreamTargetChunk } from 'mediabunny'

import { type AudioCodec, chooseAudioEncoder } from './audio-codec.ts'
import { addAudioTrack, type AudioTrack } from './audio-track.ts'
import {
  checkEncodeRequest,
  type ExportWarning,
  frameTimingOf,
  type Mp4EncodeOutcome,
  type Mp4EncodeRequest,
} from './encode-request.ts'
import { createEncodingRun, type EncodingRun } from './encoding-run.ts'
import { CANCELLED_REASON, createOutputSinkAdapter, type OutputSinkAdapter } from './output-sink.ts'
import { addVideoTrack, chooseVideoEncoder, type VideoTrack } from './video-track.ts'

const OPUS_WARNING: ExportWarning = {
  code: 'audio-codec-fallback',
  codec: 'opus',
  reason: 'aac-unsupported',
}

type Encoding = {
  readonly request: Mp4EncodeRequest
  readonly run: EncodingRun
  readonly adapter: OutputSinkAdapter
  /**
   * Raised once the encoder has taken a frame, so the outcome of a stopped export still tells how
   * far it got.
   */
  encodedFrames: number
  audioCodec?: AudioCodec
}

const createMultiplexer = (adapter: OutputSinkAdapter): Output =>
  new Output({
    format: new Mp4OutputFormat({ fastStart: 'fragmented' }),
    target: new StreamTarget(
      new WritableStream<StreamTargetChunk>({
        // Returns nothing, so the multiplexer does not wait for the sink here. The adapter
        // remembers pending writes, and `encodeFrames` waits for them through `drain`.
        write: ({ data, position }) => adapter.write(data, position),
      }),
    ),
  })

/** Says whether every frame was encoded. */
async function encodeFrames(
  encoding: Encoding,
  video: VideoTrack,
  audio: AudioTrack | undefined,
): Promise<boolean> {
  const { request, run, adapter } = encoding
  const { startFrame = 0, frameCount, frameRate } = request
  const { signal } = run
  const frameTicks = frameDurationTicks(frameRate)
  for (let index = 0; index < frameCount; index += 1) {
    // With a start frame of 30, index 0 asks for project frame 30 but carries the timestamp 0, so
    // the file begins at zero whatever the range.
    const frameNumber = startFrame + index
    const timeTicks = frameNumber * frameTicks
    const timing = frameTimingOf(index, frameRate)
    const rendered = await request.renderFrame({ frameNumber, timeTicks, ...timing, signal })
    // This aborts the run's signal, so the next check ends the loop for an error as well.
    if (rendered.error) run.fail(rendered.error)
    if (rendered.cancelled || signal.aborted) {
      // `video.add` closes the frames it is given. One that does not get that far has to be closed
      // here.
      rendered.frame?.close()
      return false
    }
    if (!rendered.frame) {
      throw new Error('Renderer returned neither a frame, an error, nor cancellation')
    }
    // Takes the index and not the frame number, so that the first frame of a range is a key frame.
    await video.add(rendered.frame, index)
    encoding.encodedFrames += 1
    // Holds back the next rendering until the sink has caught up; otherwise unwritten bytes could
    // pile up in memory.
    if (!(await adapter.drain(signal)).delivered) return false
    request.onProgress?.({ encodedFrames: index + 1, totalFrames: frameCount })
    // After the picture, which need not wait for the first block of sound.
    await audio?.encodeUntil(index === frameCount - 1 ? Infinity : timeTicks + frameTicks)
    if (signal.aborted) return false
  }
  return true
}

/** Says whether the whole file has reached the sink. */
async function writeFile(encoding: Encoding, config: VideoEncoderConfig): Promise<boolean> {
  const { request, run, adapter, audioCodec } = encoding
  const { startFrame = 0, frameCount, frameRate, audioPlan } = request
  const startTicks = startFrame * frameDurationTicks(frameRate)
  const endTicks = (startFrame + frameCount) * frameDurationTicks(frameRate)
  const output = createMultiplexer(adapter)
  const video = addVideoTrack(run, output, config)
  let audio: AudioTrack | undefined
  try {
    if (audioCodec && audioPlan) {
      audio = addAudioTrack(run, output, audioCodec, audioPlan, { startTicks, endTicks })
    }
    await run.wait(output.start())
    if (!(await encodeFrames(encoding, video, audio))) return false
    // The encoder may still hold frames. They have to reach the multiplexer before the file is
    // finalized.
    await video.flush()
    // A failure in here does not throw: `wait` stops the run, and `drain` then reports the file as
    // undelivered.
    if (!run.signal.aborted) await run.wait(output.finalize())
    return (await adapter.drain(run.signal)).delivered
  } finally {
    video.dispose()
    audio?.dispose()
    // Ends the audio encoder; what it still writes or complains of no longer matters.
    if (output.state === 'started') output.cancel().catch(() => undefined)
  }
}

async function encode(
  encoding: Encoding,
  chooseCodec: () => Promise<AudioCodec>,
): Promise<boolean> {
  const { request, run } = encoding
  checkEncodeRequest(request)
  const config = run.signal.aborted ? undefined : await chooseVideoEncoder(run, request)
  if (!config) return false
  // A plan without items leaves `audioCodec` unset, and `writeFile` then adds no audio track.
  if (request.audioPlan?.items.length) encoding.audioCodec = await run.wait(chooseCodec())
  return !run.signal.aborted && writeFile(encoding, config)
}

/** Leaves the sink closed or aborted. Throws only for a broken contract. */
export async function encodeMp4(
  request: Mp4EncodeRequest,
  chooseCodec: () => Promise<AudioCodec> = chooseAudioEncoder,
): Promise<Mp4EncodeOutcome> {
  const startedAt = performance.now()
  const adapter = createOutputSinkAdapter(request.sink)
  const run = createEncodingRun([
    adapter.failureSignal,
    ...(request.signal ? [request.signal] : []),
  ])
  const encoding: Encoding = { request, run, adapter, encodedFrames: 0 }
  // Runs as soon as the run stops and once more at the end. The adapter ignores the second call,
  // as it does one that follows a successful close.
  const abort = (): void => {
    const unexplained = run.signal.aborted ? CANCELLED_REASON : 'Export did not complete'
    adapter.abort((run.error ?? adapter.error)?.message ?? unexplained)
  }
  run.signal.addEventListener('abort', abort)
  let isComplete = false
  try {
    const isWritten = await encode(encoding, chooseCodec)
    // A file that is being closed cannot be taken back, so from here on a cancel is not heard.
    run.signal.removeEventListener('abort', abort)
    isComplete = isWritten && !run.signal.aborted && (await adapter.close()).closed
  } catch (error) {
    // Platform calls such as those of WebCodecs throw a `DOMException`, which becomes the error of
    // the outcome. Other exceptions go on to the caller, after the `finally` block has aborted the
    // sink.
    if (!(error instanceof DOMException)) throw error
    run.fail(error)
  } finally {
    run.signal.removeEventListener('abort', abort)
    abort()
  }
  // A sink failure stops the run through a signal and leaves `run.error` empty, so the adapter is
  // asked too. An unfinished export with neither error counts as cancelled.
  const error = run.error ?? adapter.error
  const { encodedFrames, audioCodec } = encoding
  return {
    frameCount: encodedFrames,
    durationSeconds: encodedFrames / request.frameRate,
    elapsedMs: performance.now() - startedAt,
    bytesWritten: adapter.bytesWritten,
    audioCodec,
    warnings: audioCodec === 'opus' ? [OPUS_WARNING] : [],
    error,
    cancelled: isComplete || error ? undefined : true,
  }
}
