import { createStreamRecorder, RECORD_TIMESLICE_MS } from '../../../features/capture/index.ts'
import { RECORD_FRAME_RATE } from './frame-loop.ts'
import type { PendingSegment } from './recorder-state.ts'

export type RunningSegment = {
  /** On a busy computer the first frame takes a while to be written. */
  hasData: () => boolean
  /** Also comes unasked, when the platform's recorder gives up. Nothing when nothing was written. */
  ended: Promise<PendingSegment | undefined>
  stop: () => void
}

/** One recorder takes picture and sound together, which keeps them in step. */
export function startSegment(
  canvas: HTMLCanvasElement,
  sound: readonly MediaStreamTrack[],
): RunningSegment {
  const picture = canvas.captureStream(RECORD_FRAME_RATE).getVideoTracks()
  const stopPicture = () => picture.forEach((track) => track.stop())
  const { promise: ended, resolve } = Promise.withResolvers<PendingSegment | undefined>()

  function attempt(): RunningSegment {
    const recorder = createStreamRecorder(new MediaStream([...picture, ...sound]))
    const chunks: Blob[] = []
    recorder.ondataavailable = ({ data }) => data.size > 0 && chunks.push(data)
    // The last chunk always comes before this event.
    recorder.onstop = () => {
      stopPicture()
      const mimeType = chunks[0]?.type || recorder.mimeType || 'video/webm'
      resolve(
        chunks.length > 0 ? { blob: new Blob(chunks, { type: mimeType }), mimeType } : undefined,
      )
    }
    recorder.start(RECORD_TIMESLICE_MS)
    return {
      hasData: () => chunks.length > 0,
      ended,
      stop: () => recorder.state !== 'inactive' && recorder.stop(),
    }
  }

  try {
    return attempt()
  } catch {
    try {
      return attempt()
    } catch (error) {
      stopPicture()
      throw error
    }
  }
}
