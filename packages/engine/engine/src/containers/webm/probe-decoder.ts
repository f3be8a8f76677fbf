/*
 * Runs one keyframe through a `VideoDecoder` and reports the colour space of the frame that comes
 * out. `probeDecoder` tries the configuration as given and, after any failure, once more with
 * software decoding preferred; `tryDecoder` makes each attempt with a decoder and a time limit of
 * its own.
 */
import { VideoDecoderStallError, videoTrace } from '../../decoder-reports/index.ts'

/** Decodes the first frame: whether this computer can, and in which colours the frames come. */

const PROBE_TIMEOUT_MS = 8000

const tryDecoder = async (
  key: string,
  configuration: VideoDecoderConfig,
  keyframe: Uint8Array,
): Promise<VideoColorSpaceInit | undefined> => {
  let colorSpace: VideoColorSpaceInit | undefined
  let failure: Error | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  const decoder = new VideoDecoder({
    output: (frame) => {
      // Copied out first, because a closed frame no longer has its colour space.
      colorSpace = frame.colorSpace.toJSON()
      frame.close()
    },
    error: (error) => {
      failure = error
    },
  })
  try {
    decoder.configure({ ...configuration, optimizeForLatency: true })
    decoder.decode(new EncodedVideoChunk({ type: 'key', timestamp: 0, data: keyframe }))
    const stall = new Promise<never>((_, reject) => {
      timer = setTimeout(() => {
        const { codec, codedWidth = 0, codedHeight = 0, hardwareAcceleration } = configuration
        const attempt = hardwareAcceleration ?? 'no-preference'
        reject(
          new VideoDecoderStallError(
            `Video decoder probe of ${key} (${codec} ${codedWidth}x${codedHeight}, ${attempt}) output no frame and did not flush within ${PROBE_TIMEOUT_MS} ms`,
          ),
        )
      }, PROBE_TIMEOUT_MS)
    })
    // `flush` may never settle on a decoder that hangs, so the timer can end the wait.
    await Promise.race([decoder.flush(), stall])
  } catch (error) {
    // The error callback has the decoder's own cause; the rejected `flush` may only say that it
    // was aborted.
    throw failure ?? error
  } finally {
    clearTimeout(timer)
    // A decoder that failed has closed itself, and closing it again would throw.
    if (decoder.state !== 'closed') decoder.close()
  }
  if (failure) throw failure
  return colorSpace
}

export type ProbedDecoder = {
  configuration: VideoDecoderConfig
  colorSpace: VideoColorSpaceInit | undefined
}

export const probeDecoder = async (
  key: string,
  configuration: VideoDecoderConfig,
  keyframe: Uint8Array,
): Promise<ProbedDecoder> => {
  try {
    return { configuration, colorSpace: await tryDecoder(key, configuration, keyframe) }
  } catch {
    // The first error is dropped here, a stall included, so two stalls take 16 seconds. An error
    // of the second attempt reaches the caller.
    videoTrace.DECODER_SOFTWARE({ decoder: `probe:${key}`, assetId: key, frameNumber: 0 })
    const software: VideoDecoderConfig = {
      ...configuration,
      hardwareAcceleration: 'prefer-software',
    }
    return { configuration, colorSpace: await tryDecoder(key, software, keyframe) }
  }
}
