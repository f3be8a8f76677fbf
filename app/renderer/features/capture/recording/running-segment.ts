import { createStreamRecorder } from './stream-recorder.ts'

const FRAME_RATE = 30
const TIMESLICE_MS = 1000

export type RecordedSegment = { blob: Blob; mimeType: string }

export type RunningSegment = {
  /** On a busy computer the first frame takes a while to be written. */
  hasData: () => boolean
  /** Also comes unasked, when the platform's recorder gives up. Nothing when nothing was written. */
  ended: Promise<RecordedSegment | undefined>
  stop: () => void
}

/** One recorder takes picture and sound together, which keeps them in step. */
export function startSegment(
  canvas: HTMLCanvasElement,
  sound: readonly MediaStreamTrack[],
  rates?: { videoBitsPerSecond: number },
): RunningSegment {
  const picture = canvas.captureStream(FRAME_RATE).getVideoTracks()
  const stopPicture = () => picture.forEach((track) => track.stop())
  const { promise: ended, resolve } = Promise.withResolvers<RecordedSegment | undefined>()

  function attempt(): RunningSegment {
    const recorder = createStreamRecorder(new MediaStream([...picture, ...sound]), rates)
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
    recorder.start(TIMESLICE_MS)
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
