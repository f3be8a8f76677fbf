/*
 * Chooses an H.264 encoder configuration and runs frames through it into the video track of a
 * multiplexer. `add` paces the caller by the encoder's queue and by the packets not yet
 * multiplexed. Failures on the way stop the shared run, which also wakes whoever is waiting.
 */
import { EncodedPacket, EncodedVideoPacketSource, type Output } from 'mediabunny'

import { avcCodecForExport, exportBitrate } from './avc-level.ts'
import type { Mp4EncodeRequest } from './encode-request.ts'
import type { EncodingRun } from './encoding-run.ts'

const EXPORT_KEY_FRAME_INTERVAL = 60
const ENCODER_QUEUE_LIMIT = 8

type VideoFormat = Pick<Mp4EncodeRequest, 'width' | 'height' | 'frameRate'>

export type VideoTrack = {
  /** Closes the frame, and ends when the encoder has room for the next one. */
  add(frame: VideoFrame, index: number): Promise<void>
  flush(): Promise<void>
  dispose(): void
}

/** Nothing when the run has stopped, as it does where this computer cannot encode the format. */
export async function chooseVideoEncoder(
  run: EncodingRun,
  { width, height, frameRate }: VideoFormat,
): Promise<VideoEncoderConfig | undefined> {
  if (typeof VideoEncoder === 'undefined') {
    run.fail(new Error('WebCodecs VideoEncoder is not available'))
    return undefined
  }
  const bitrate = exportBitrate(width, height, frameRate)
  const codec = avcCodecForExport(width, height, frameRate, bitrate)
  const config: VideoEncoderConfig = {
    codec,
    width,
    height,
    framerate: frameRate,
    bitrate,
    latencyMode: 'quality',
  }
  const support = await run.wait(VideoEncoder.isConfigSupported(config))
  if (support?.supported) return config
  // Changes nothing if the run has already stopped, since a run keeps its first reason.
  run.fail(new Error(`VideoEncoder does not support ${codec} at ${width}x${height}/${frameRate}`))
  return undefined
}

const nextDequeue = (encoder: VideoEncoder): Promise<unknown> =>
  new Promise((resolve) => encoder.addEventListener('dequeue', resolve, { once: true }))

export function addVideoTrack(
  run: EncodingRun,
  output: Output,
  config: VideoEncoderConfig,
): VideoTrack {
  const source = new EncodedVideoPacketSource('avc')
  output.addVideoTrack(source, { frameRate: config.framerate })
  // The multiplexer takes one packet at a time, and the encoder does not wait for it.
  let multiplexed = Promise.resolve()
  const encoder = new VideoEncoder({
    output(chunk, metadata) {
      const packet = EncodedPacket.fromEncodedChunk(chunk)
      // Checked when the packet's turn comes, so packets still queued at a stop are dropped.
      const add = () => (run.signal.aborted ? undefined : source.add(packet, metadata))
      // The catch keeps the chain from rejecting: the failure goes to the run, and later waits on
      // the chain still end.
      multiplexed = multiplexed.then(add).catch(run.fail)
    },
    error: run.fail,
  })
  encoder.configure(config)
  return {
    async add(frame, index) {
      try {
        // Indexes 0, 60, 120 and so on become key frames.
        encoder.encode(frame, { keyFrame: index % EXPORT_KEY_FRAME_INTERVAL === 0 })
      } finally {
        // The encoder holds its own reference to the picture, so closing is right even here, and
        // it also happens when `encode` throws.
        frame.close()
      }
      // One dequeue need not bring the queue back to the limit, hence the loop. A stopped run ends
      // the wait without a dequeue.
      while (encoder.encodeQueueSize > ENCODER_QUEUE_LIMIT && !run.signal.aborted) {
        await run.wait(nextDequeue(encoder))
      }
      await run.wait(multiplexed)
    },
    async flush() {
      await run.wait(encoder.flush())
      // Read after the encoder's flush, because the last chunks lengthen this chain while
      // flushing.
      await run.wait(multiplexed)
    },
    dispose() {
      // An encoder closes itself on an error, and closing it twice would throw.
      if (encoder.state !== 'closed') encoder.close()
    },
  }
}
