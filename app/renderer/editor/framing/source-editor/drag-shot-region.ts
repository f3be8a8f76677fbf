/*
 * Works out where a shot lies after a pointer drag of `dx`, `dy`, without changing its input. A
 * move only shifts the region within the bounds, while a corner resizes it from the fixed opposite
 * corner.
 */
import type { PictureSize } from '../../canvas/views/index.ts'
import { clamp } from '../../timeline/time/index.ts'
import type { Region } from '../edits/index.ts'

export type ShotCorner = 'nw' | 'ne' | 'sw' | 'se'

/** In pixels of the source editor. */
export type ShotDrag = { kind: 'move' | ShotCorner; region: Region }

const minimumShotSize = 40

/** A corner keeps the region's shape and the opposite corner's place. */
export function dragShotRegion(
  { kind, region }: ShotDrag,
  dx: number,
  dy: number,
  bounds: PictureSize,
): Region {
  const { x, y, width, height } = region
  if (kind === 'move') {
    return {
      ...region,
      x: clamp(x + dx, 0, bounds.width - width),
      y: clamp(y + dy, 0, bounds.height - height),
    }
  }
  const aspect = width / height
  const isWest = kind.endsWith('w')
  const isNorth = kind.startsWith('n')
  const roomAcross = isWest ? x + width : bounds.width - x
  const roomDown = isNorth ? y + height : bounds.height - y
  // The axis asking for the larger shot wins. In bounds of 800 by 450, dragging `se` of a 160 by
  // 90 region at (100, 100) by (40, 0) asks for 200 or 160 and gives 200 by 112.5.
  const newWidth = clamp(
    Math.max(width + (isWest ? -dx : dx), (height + (isNorth ? -dy : dy)) * aspect),
    minimumShotSize * Math.max(1, aspect),
    Math.min(roomAcross, roomDown * aspect),
  )
  const newHeight = newWidth / aspect
  return {
    x: isWest ? x + width - newWidth : x,
    y: isNorth ? y + height - newHeight : y,
    width: newWidth,
    height: newHeight,
  }
}
