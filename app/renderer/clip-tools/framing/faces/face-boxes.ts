import { boxCentre, type CropRegion, largestBoxes } from '../../layouts/geometry/index.ts'
import { greatestOf } from './statistics.ts'

/** Verdicts know a face by its identity, so a face is never copied between frames. */
export type FaceBox = CropRegion & {
  /** The corner camera around it. */
  overlay?: CropRegion
}

export type FaceFrame = {
  /** In seconds of the source. */
  time: number
  faces: readonly FaceBox[]
  /** The picture as 16 by 16 values, row by row. */
  thumbnail?: readonly number[]
}

/** No layout has more cells. */
export const MOST_FACES = 4
const SMALLEST_FACE_HEIGHT = 0.06

export function isLargeEnough({ height }: FaceBox): boolean {
  return height >= SMALLEST_FACE_HEIGHT
}

/** The faces that reach a share of the tallest one's height. */
export function tallFacesOf(faces: readonly FaceBox[], share: number): FaceBox[] {
  const tallest = greatestOf(faces.map(({ height }) => height))
  return faces.filter(({ height }) => height >= share * tallest)
}

export function topFaces(faces: readonly FaceBox[]): FaceBox[] {
  return largestBoxes(faces, MOST_FACES)
}

/** Each field summarised on its own, such as by a mean or a median. */
export function summaryBox(
  boxes: readonly CropRegion[],
  summarise: (values: number[]) => number,
): CropRegion {
  const field = (name: keyof CropRegion) => summarise(boxes.map((box) => box[name]))
  return { x: field('x'), y: field('y'), width: field('width'), height: field('height') }
}

export function unionBox(boxes: readonly CropRegion[]): CropRegion {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const { x, y, width, height } of boxes) {
    left = Math.min(left, x)
    top = Math.min(top, y)
    right = Math.max(right, x + width)
    bottom = Math.max(bottom, y + height)
  }
  return { x: left, y: top, width: right - left, height: bottom - top }
}

/** From the centre of one face to that of another, in widths and heights of the first. */
export function offsetBetween(from: FaceBox, to: FaceBox): { x: number; y: number } {
  const a = boxCentre(from)
  const b = boxCentre(to)
  return { x: (b.x - a.x) / from.width, y: (b.y - a.y) / from.height }
}

function liesWithin(a: FaceBox, b: FaceBox, reach: number): boolean {
  const { x, y } = offsetBetween(a, b)
  return Math.abs(x) < reach && Math.abs(y) < reach
}

export function areAlikeInHeight(a: FaceBox, b: FaceBox, factor: number): boolean {
  return a.height / b.height < factor && b.height / a.height < factor
}

export function nearBox(a: FaceBox, b: FaceBox): boolean {
  return liesWithin(a, b, 1)
}

export function samePerson(a: FaceBox, b: FaceBox): boolean {
  return liesWithin(a, b, 0.5) && areAlikeInHeight(a, b, 1.3)
}

export function sameRow(a: FaceBox, b: FaceBox): boolean {
  return areAlikeInHeight(a, b, 1.3) && Math.abs(offsetBetween(a, b).y) < 0.5
}

export function sameArrangement(a: readonly FaceBox[], b: readonly FaceBox[]): boolean {
  const first = topFaces(a)
  const second = topFaces(b)
  return first.length === second.length && first.every((face, slot) => nearBox(face, second[slot]!))
}

/** The nearer a face is to the middle, the smaller it may be. */
export function isProminentFace(face: FaceBox): boolean {
  const aside = Math.abs(boxCentre(face).x - 0.5)
  const { height } = face
  return height >= 0.3 || (height >= 0.25 && aside < 0.25) || (height >= 0.15 && aside < 0.2)
}

/** Small, and near a corner. */
export function isFacecamSized(face: FaceBox): boolean {
  const { x, y } = boxCentre(face)
  return face.height < 0.18 && (x < 0.3 || x > 0.7) && (y < 0.35 || y > 0.65)
}
