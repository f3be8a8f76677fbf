/*
 * Reduces the boxes found around one face to a single box, or to none if they disagree. It takes
 * the median of each edge and asks for a strict majority of boxes close to all four.
 */
import type { CropRegion } from '../../layouts/geometry/index.ts'
import { upperMedian } from './statistics.ts'

/** In sizes of the face. */
const AGREEMENT = 0.25

const edgesOf = ({ x, y, width, height }: CropRegion) => [x, y, x + width, y + height]

/** The corner camera that most frames of a face agree on. */
export function stableOverlayBox(
  boxes: readonly (CropRegion | undefined)[],
  face: CropRegion,
): CropRegion | undefined {
  const seen = boxes.flatMap((box) => (box ? [edgesOf(box)] : []))
  if (seen.length < 2) return undefined
  // Even sides are horizontal positions and odd ones vertical, which decides whether the face's
  // width or height sets the tolerance.
  const usual = (side: number) => upperMedian(seen.map((edges) => edges[side]!))
  const medians = [usual(0), usual(1), usual(2), usual(3)] as const
  const agreeing = seen.filter((edges) =>
    edges.every(
      (edge, side) =>
        Math.abs(edge - medians[side]!) <= AGREEMENT * (side % 2 ? face.height : face.width),
    ),
  )
  // Frames without a box do not count against the majority.
  if (agreeing.length * 2 <= seen.length) return undefined
  const [left, top, right, bottom] = medians
  return { x: left, y: top, width: right - left, height: bottom - top }
}
