/** In fractions of a frame, from its top left corner. */
export type FaceRect = { x: number; y: number; width: number; height: number }

/**
 * These name the faults in how one face sits in the portrait crop, apart from the two verdicts for
 * no face and for more than one.
 */
export type FramingVerdict =
  | 'no_face'
  | 'several_faces'
  | 'too_close'
  | 'too_far'
  | 'head_cut'
  | 'too_low'
  | 'off_center'
  | 'good'

export type MovementVerdict = 'moving' | 'still'

export const WHOLE_FRAME: FaceRect = { x: 0, y: 0, width: 1, height: 1 }

/**
 * Width over height of the upright picture, 0.5625.
 */
const PORTRAIT_ASPECT = 9 / 16
/**
 * With fewer samples than this, movementVerdict gives no verdict at all.
 */
const FEWEST_MOVEMENT_SAMPLES = 8
/** In face widths. */
const MOST_STILL_DRIFT = 0.25

/** The part of a camera frame that stays visible when it covers the portrait picture. */
export function portraitCrop(frameWidth = 0, frameHeight = 0): FaceRect {
  // A video without metadata reports 0 by 0, and dividing by that would spoil each later fraction.
  if (frameWidth === 0 || frameHeight === 0) return WHOLE_FRAME
  const aspect = frameWidth / frameHeight
  // A 1280 by 720 frame has an aspect of 1.78, so the crop is 0.316 of its width, starts at x
  // 0.342 and keeps the full height. A frame narrower than 9:16 loses height instead.
  const width = Math.min(1, PORTRAIT_ASPECT / aspect)
  const height = Math.min(1, aspect / PORTRAIT_ASPECT)
  return { x: (1 - width) / 2, y: (1 - height) / 2, width, height }
}

/**
 * framingVerdict measures in the crop, while detected faces come in fractions of the frame. A face
 * that sticks out of the crop gets a negative position or an edge beyond 1.
 */
export function toCropBox(face: FaceRect, crop: FaceRect): FaceRect {
  return {
    x: (face.x - crop.x) / crop.width,
    y: (face.y - crop.y) / crop.height,
    width: face.width / crop.width,
    height: face.height / crop.height,
  }
}

const centreOf = ({ x, y, width, height }: FaceRect) => ({ x: x + width / 2, y: y + height / 2 })

export function faceCentreInCrop(face: FaceRect, crop: FaceRect): boolean {
  const { x, y } = centreOf(face)
  // The edges count as inside, and the face itself may reach beyond them.
  return x >= crop.x && x <= crop.x + crop.width && y >= crop.y && y <= crop.y + crop.height
}

export function largestFaceRect(faces: readonly FaceRect[]): FaceRect | undefined {
  // Sorting a copy leaves the caller's list in order, and an empty list gives undefined.
  return faces.toSorted((a, b) => b.width * b.height - a.width * a.height)[0]
}

/** Of faces in fractions of the portrait crop. */
export function framingVerdict([face, another]: readonly FaceRect[]): FramingVerdict {
  if (!face) return 'no_face'
  if (another) return 'several_faces'
  // Size is judged before position, so a face that is both too near and cut off is reported as too
  // close. Heights of exactly 0.11 and 0.3 pass.
  if (face.height > 0.3) return 'too_close'
  if (face.height < 0.11) return 'too_far'
  if (face.y < 0.03) return 'head_cut'
  const centre = centreOf(face)
  if (centre.y > 0.48) return 'too_low'
  return Math.abs(centre.x - 0.5) > 0.12 ? 'off_center' : 'good'
}

/** The newest value wins a tie that it takes part in. */
export function mostFrequent<Value>(values: readonly Value[]): Value | undefined {
  const countOf = (value: Value | undefined) => values.filter((other) => other === value).length
  let winner = values.at(-1)
  // Starting from the newest value and demanding a strictly higher count settles ties: a, b, a, b
  // gives b.
  for (const value of values) if (countOf(value) > countOf(winner)) winner = value
  return winner
}

const meanOf = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

function deviationOf(values: number[]): number {
  const mean = meanOf(values)
  return Math.sqrt(meanOf(values.map((value) => (value - mean) ** 2)))
}

export function movementVerdict(history: readonly FaceRect[]): MovementVerdict | undefined {
  const widths = history.map(({ width }) => width)
  const faceWidth = meanOf(widths)
  // An empty history has a mean width of NaN, but the length test already turns it away.
  if (history.length < FEWEST_MOVEMENT_SAMPLES || faceWidth <= 0) return undefined
  const centres = history.map(centreOf)
  // The spread of the centre catches sideways and vertical movement, and the range of widths
  // catches leaning in and out.
  const drift = Math.max(
    deviationOf(centres.map(({ x }) => x)),
    deviationOf(centres.map(({ y }) => y)),
    Math.max(...widths) - Math.min(...widths),
  )
  // Dividing by the face width makes the limit independent of distance: a drift of 0.06 with a
  // face 0.2 wide is 0.3, which counts as moving.
  return drift / faceWidth > MOST_STILL_DRIFT ? 'moving' : 'still'
}
