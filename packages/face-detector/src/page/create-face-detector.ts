/*
 * Wraps a module worker as the thread that connectDetector drives, passing messages and errors on
 * to it.
 */
import { connectDetector, type ThreadAnswer } from '../detector-thread.ts'
import type { FaceDetector } from '../face.ts'

/** Starts the detector in a worker. `detect` takes the bitmap over and closes it. */
export function createFaceDetector(): Promise<FaceDetector<ImageBitmap>> {
  const worker = new Worker(new URL('./face-detector.worker.ts', import.meta.url), {
    type: 'module',
  })
  return connectDetector<ImageBitmap>({
    // The second argument transfers the bitmap instead of copying it, so the caller's own is
    // unusable once its turn has come.
    send: (frame) => worker.postMessage(frame, [frame]),
    end: () => worker.terminate(),
    listen: (onAnswer, onCrash) => {
      worker.addEventListener('message', ({ data }: MessageEvent<ThreadAnswer>) => onAnswer(data))
      worker.addEventListener('error', ({ message }) =>
        onCrash(message || 'The face detector could not be started'),
      )
    },
  })
}
