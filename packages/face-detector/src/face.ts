/** In fractions of the frame, from its top left corner. */
export type FoundFace = { x: number; y: number; width: number; height: number; confidence: number }

/** Red, green, blue and alpha, row by row. */
export type Pixels = { data: Uint8Array | Uint8ClampedArray; width: number; height: number }

export type FaceDetector<Frame> = {
  /** The faces of one frame, the surest first. Frames are worked on one at a time, in order. */
  detect: (frame: Frame) => Promise<FoundFace[]>
  /** Ends the detector's thread; frames that still wait are refused. */
  close: () => void
}

/** The model sees less than this; wider frames only cost time. */
export const DETECTION_WIDTH = 512
