import type { BlendMode } from '../../compositor/index.ts'
import type { DisplayObject } from '../../scene-graph/index.ts'

/** Smallest x and y, then largest x and y. */
export type Box = [minX: number, minY: number, maxX: number, maxY: number]

export type QuadPicture = {
  key: string
  width: number
  height: number
  /** Asked only when the compositor does not hold the picture. */
  image: () => TexImageSource
  window?: { x: number; y: number; width: number; height: number }
}

export type QuadPiece = QuadPicture & {
  kind: 'quad'
  /** Clockwise from the top left, x and y in turn. */
  corners: number[]
  box: Box
  tint: [number, number, number, number]
  blend: BlendMode
}

export type BlurPiece = {
  kind: 'blur'
  quads: QuadPiece[]
  /** The blurred object itself, where it holds more than quads. */
  replay?: DisplayObject
  box: Box
  padding: number
  strength: number
  quality: number
}

export type ReplayPiece = { kind: 'replay'; key: string; node: DisplayObject; box: Box }

export type TextRasterPiece = QuadPiece | BlurPiece | ReplayPiece

export function unionOf(first: Box, second: Box): Box {
  return [
    Math.min(first[0], second[0]),
    Math.min(first[1], second[1]),
    Math.max(first[2], second[2]),
    Math.max(first[3], second[3]),
  ]
}

/** Grown on every side and then to whole units. */
export function widened([minX, minY, maxX, maxY]: Box, by: number): Box {
  return [Math.floor(minX - by), Math.floor(minY - by), Math.ceil(maxX + by), Math.ceil(maxY + by)]
}

export const boxOf = ({
  x,
  y,
  width,
  height,
}: {
  x: number
  y: number
  width: number
  height: number
}): Box => [x, y, x + width, y + height]
