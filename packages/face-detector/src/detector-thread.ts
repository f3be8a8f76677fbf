/*
 * Turns a thread that only sends and receives messages into a detector with one promise per frame.
 * Answers carry no number, so a frame is sent only after the one before has settled, and the
 * loading answer settles the first wait.
 */
import type { FaceDetector, FoundFace } from './face.ts'

/** A thread answers once when it has loaded, with no faces, and then once for every frame. */
export type ThreadAnswer = { faces: FoundFace[] } | { failure: string }

type DetectorThread<Frame> = {
  send: (frame: Frame) => void
  listen: (onAnswer: (answer: ThreadAnswer) => void, onCrash: (reason: string) => void) => void
  end: () => void
}

export const answerOf = (work: Promise<FoundFace[]>): Promise<ThreadAnswer> =>
  work.then(
    (faces) => ({ faces }),
    (error: unknown) => ({ failure: error instanceof Error ? error.message : String(error) }),
  )

/** Completes when the thread has loaded its model. */
export async function connectDetector<Frame>(
  thread: DetectorThread<Frame>,
): Promise<FaceDetector<Frame>> {
  let awaited = Promise.withResolvers<FoundFace[]>()
  let queue: Promise<unknown> = awaited.promise
  let ending: Error | undefined

  // The first reason is kept, so an exit that follows a close does not replace it. The frame in
  // work is rejected here, and waiting ones find the ending when their turn comes.
  const end = (reason: string): void => {
    ending ??= new Error(reason)
    awaited.reject(ending)
    thread.end()
  }
  thread.listen((answer) => {
    if ('faces' in answer) awaited.resolve(answer.faces)
    else awaited.reject(new Error(answer.failure))
  }, end)

  await queue.catch((error: unknown) => {
    thread.end()
    throw error
  })

  return {
    close: () => end('The face detector was closed'),
    detect: (frame) => {
      const faces = queue.then(() => {
        if (ending) throw ending
        thread.send(frame)
        awaited = Promise.withResolvers()
        return awaited.promise
      })
      // The queue swallows the failure, so one bad frame does not refuse those behind it.
      queue = faces.catch(() => undefined)
      return faces
    },
  }
}
