import type { CropRegion, SceneKind } from '../../layouts/geometry/index.ts'
import type { FaceBox, FaceFrame } from '../faces/index.ts'

/** Seconds of the source; the end is not part of it. */
export type SourceSpan = { start: number; end: number }

/** Who is seen. */
export type SceneSubject = {
  kind: SceneKind
  /** From left to right, each around all the places that the face takes. */
  faces: readonly FaceBox[]
  /** The corner camera of a facecam scene. */
  overlay?: CropRegion
  /** Whether the picture around a corner camera changes as a game does, where that is known. */
  isGameplay?: boolean
}

export type SceneFraming = SourceSpan &
  SceneSubject & {
    /** The doubtful faces would change neither its kind nor its number of faces. */
    isSure?: boolean
  }

export const NOBODY: SceneSubject = { kind: 'content', faces: [] }

/** All that is assumed of a scene that nobody has looked at. */
export const UNSEEN: SceneSubject = { kind: 'camera', faces: [] }

/** A single face that ranges wider than this would leave a vertical crop. */
export const WIDEST_CAMERA_FACE = 0.3

export function framesDuring(frames: readonly FaceFrame[], { start, end }: SourceSpan) {
  return frames.filter(({ time }) => time >= start && time < end)
}
