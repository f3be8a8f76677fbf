import type { FaceDetector } from '@kavrix/face-detector'

import { faceCentreInCrop, type FaceRect, portraitCrop } from './framing.ts'

export type FrameDetector = Pick<FaceDetector<ImageBitmap>, 'detect'>

type FaceTracking = {
  videoOf: () => HTMLVideoElement | null
  getDetector: () => Promise<FrameDetector>
  /** The faces inside the portrait crop, in fractions of the whole frame. */
  onFaces: (faces: FaceRect[], crop: FaceRect) => void
  onFailure: () => void
}

const FACE_MIN_CONFIDENCE = 0.6
const DETECTION_INTERVAL_MS = 160
/** On a slow computer the take's encoder needs the processor more than the checks do. */
const REST_PER_WORK = 3
const LONGEST_REST_MS = 1500
const DETECTION_WIDTH = 512

let sharedDetector: Promise<FrameDetector> | undefined

/** One detector serves the page. One that failed is forgotten, so the next call starts over. */
export function getFaceDetector(): Promise<FrameDetector> {
  sharedDetector ??= import('@kavrix/face-detector')
    .then(({ createFaceDetector }) => createFaceDetector())
    .catch((error: unknown) => {
      sharedDetector = undefined
      throw error
    })
  return sharedDetector
}

async function smallFrameOf(video: HTMLVideoElement): Promise<ImageBitmap | undefined> {
  if (video.readyState < video.HAVE_CURRENT_DATA) return undefined
  const resizeWidth = Math.min(DETECTION_WIDTH, video.videoWidth)
  // The stream may be swapped between the question and the answer.
  return createImageBitmap(video, { resizeWidth }).catch(() => undefined)
}

/** Keeps one frame in flight. Returns how to stop. */
export function trackFaces({ videoOf, getDetector, onFaces, onFailure }: FaceTracking): () => void {
  let isStopped = false
  let timer: ReturnType<typeof setTimeout> | undefined

  async function look(): Promise<void> {
    const detector = await getDetector()
    const startedAt = performance.now()
    const video = videoOf()
    const crop = portraitCrop(video?.videoWidth, video?.videoHeight)
    const frame = video && (await smallFrameOf(video))
    const found = frame && (await detector.detect(frame))
    if (isStopped) return
    const faces = found?.filter(
      (face) => face.confidence >= FACE_MIN_CONFIDENCE && faceCentreInCrop(face, crop),
    )
    if (faces) onFaces(faces, crop)
    const tookMs = performance.now() - startedAt
    const restMs = Math.min(LONGEST_REST_MS, tookMs * REST_PER_WORK)
    timer = setTimeout(lookSafely, Math.max(DETECTION_INTERVAL_MS - tookMs, restMs))
  }
  const lookSafely = (): void => void look().catch(() => isStopped || onFailure())

  lookSafely()
  return () => {
    isStopped = true
    clearTimeout(timer)
  }
}
