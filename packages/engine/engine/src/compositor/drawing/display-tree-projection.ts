import type { Rectangle } from '../gl/textures.ts'

/** The 3 x 3 matrix, by columns, that spreads a rectangle of the scene over the whole output. */
export const displayTreeProjection = (
  frame: Rectangle,
  flip: boolean,
  [dx, dy]: readonly [number, number] = [0, 0],
): number[] => {
  const direction = flip ? -1 : 1
  const sx = 2 / frame.width
  const sy = (direction * 2) / frame.height
  return [sx, 0, 0, 0, sy, 0, -1 + (dx - frame.x) * sx, -direction + (dy - frame.y) * sy, 1]
}
