import { isDecoderWorkerLoading } from '../../audio/index.ts'
import { textFontsReady } from '../../text/fonts/index.ts'
import type { PreviewRuntime } from './preview-runtime.ts'

/**
 * `progress` changes whenever any source got anywhere. Code that still has to load for the first sound
 * is in flight like bytes of media: on a busy machine it may take longer than a stall.
 */
export const sourceProgress = ({
  sources: { video, lottie, text },
  playbacks,
}: PreviewRuntime): { progress: string; inFlight: boolean } => {
  const sounds = [...playbacks.values()].flatMap(({ audio }) => audio ?? [])
  const isCodeLoading = sounds.some(({ worklet }) => worklet.pending || isDecoderWorkerLoading())
  return {
    progress: JSON.stringify([
      video.stats.decodedFrames,
      video.reads.completedBytes,
      [...lottie.entries.values()].filter(({ raster, error }) => raster ?? error).length,
      [...text.entries.values()].filter(textFontsReady).length,
      sounds.map((audio) => [
        audio.decodedChunks,
        audio.reads.completedBytes,
        audio.state,
        audio.output.state,
        audio.worklet.ready,
        audio.initialized,
      ]),
    ]),
    inFlight: isCodeLoading || [video, ...sounds].some(({ reads }) => reads.pendingRequests > 0),
  }
}
