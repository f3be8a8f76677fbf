/*
 * Records a canvas and the given sound tracks as one segment, with a second attempt when the first
 * start is refused.
 */
import { runRecorder, type RunningSegment } from './run-recorder.ts'
import { createStreamRecorder } from './stream-recorder.ts'

const FRAME_RATE = 30

/** One recorder takes picture and sound together, which keeps them in step. */
export function startSegment(
  canvas: HTMLCanvasElement,
  sound: readonly MediaStreamTrack[],
  rates?: { videoBitsPerSecond: number },
): RunningSegment {
  const picture = canvas.captureStream(FRAME_RATE).getVideoTracks()
  const stopPicture = () => picture.forEach((track) => track.stop())

  function attempt(): RunningSegment {
    const segment = runRecorder(
      createStreamRecorder(new MediaStream([...picture, ...sound]), rates),
    )
    // Ends only the canvas tracks made here; the sound tracks stay running for the caller.
    void segment.ended.then(stopPicture)
    return segment
  }

  try {
    return attempt()
  } catch {
    try {
      // Reuses the same picture tracks, which are therefore stopped only after this attempt fails
      // too.
      return attempt()
    } catch (error) {
      stopPicture()
      throw error
    }
  }
}
