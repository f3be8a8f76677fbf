import { Worker } from 'node:worker_threads'

import { connectDetector } from '../detector-thread.ts'
import type { FaceDetector, Pixels } from '../face.ts'

export { DETECTION_WIDTH, type FaceDetector, type FoundFace, type Pixels } from '../face.ts'

/** Starts the detector in a thread of its own, so that the event loop stays free. */
export function createFaceDetector(): Promise<FaceDetector<Pixels>> {
  const worker = new Worker(new URL('./finder-thread.ts', import.meta.url), { execArgv: [] })
  return connectDetector<Pixels>({
    send: (frame) => worker.postMessage(frame, []),
    end: () => void worker.terminate(),
    listen: (onAnswer, onCrash) => {
      worker.on('message', onAnswer)
      worker.on('error', (error) => onCrash(String(error)))
      worker.on('exit', () => onCrash('The face detector has ended'))
    },
  })
}
