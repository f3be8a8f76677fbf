import { textFontsReady } from '../../text/fonts/index.ts'
import type { PreviewRuntime } from './preview-runtime.ts'

/** `progress` changes whenever any source got anywhere. */
export const sourceProgress = ({
  sources: { video, lottie, text },
  playbacks,
}: PreviewRuntime): { progress: string; inFlight: boolean } => {
  const sounds = [...playbacks.values()].flatMap(({ audio }) => audio ?? [])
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
    inFlight: [video, ...sounds].some(({ reads }) => reads.pendingRequests > 0),
  }
}
