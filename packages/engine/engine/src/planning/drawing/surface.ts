import {
  type Compositor,
  type CompositorTexture,
  maxTextureSizeOf,
  releaseTexture,
  renderComposite,
  type Size,
} from '../../compositor/index.ts'
import type { SourceMap } from '../sources/index.ts'

/** What stays the same for all draws of one frame. */
export type FrameDrawing = {
  compositor: Compositor
  sources: SourceMap
  display: Size
  /** Pixels of a text's raster for each unit of its layout, in whatever group the text stands. */
  textScale: number
}

/** A texture to draw into, and how positions map onto it. */
export type Surface = {
  target: CompositorTexture
  /** Pixels for each unit. */
  units: number
  /** Added to every position, in units. */
  offsetX: number
  offsetY: number
  /** It holds a group alone, and so is clear where the group has nothing. */
  isClear?: boolean
}

export const surfaceOf = (target: CompositorTexture, units: number): Surface => ({
  target,
  units,
  offsetX: 0,
  offsetY: 0,
})

/** Uses a pooled texture and gives it back. */
export function consume<Result>(
  { texturePool }: Compositor,
  texture: CompositorTexture,
  use: (texture: CompositorTexture) => Result,
): Result {
  try {
    return use(texture)
  } finally {
    releaseTexture(texturePool, texture)
  }
}

/** Draws into a cleared texture, and lends that to `use`. */
export const withComposite = <Result>(
  compositor: Compositor,
  { width, height }: Size,
  render: (target: CompositorTexture) => void,
  use: (composite: CompositorTexture) => Result,
): Result => consume(compositor, renderComposite(compositor, width, height, render), use)

/** A picture going through passes: each result replaces the one before, which is given back. */
export type TextureChain = {
  current: CompositorTexture
  replace(next: CompositorTexture): void
}

export function withTextureChain(
  { texturePool }: Compositor,
  start: { handle: CompositorTexture; owned: boolean },
  use: (chain: TextureChain) => void,
): void {
  let { owned } = start
  const chain: TextureChain = {
    current: start.handle,
    replace(next) {
      if (next === chain.current) return
      if (owned) releaseTexture(texturePool, chain.current)
      chain.current = next
      owned = true
    },
  }
  try {
    use(chain)
  } finally {
    if (owned) releaseTexture(texturePool, chain.current)
  }
}

export type Point = { x: number; y: number }

/** The point at an offset from an origin, in axes turned by `rotation`. */
export function offsetPoint(origin: Point, rotation: number, dx: number, dy: number): Point {
  const [cosine, sine] = [Math.cos(rotation), Math.sin(rotation)]
  return { x: origin.x + dx * cosine - dy * sine, y: origin.y + dx * sine + dy * cosine }
}

/** In pixels; longer textures take gigabytes, where they are possible at all. */
const LONGEST_SIDE = 8192

/** The pixels for each unit of something so long: fewer than asked when it is enormous. */
export function affordableUnits({ gl }: Compositor, length: number, units: number): number {
  // Whole pixels may take two more.
  const longest = Math.min(LONGEST_SIDE, maxTextureSizeOf(gl)) - 2
  return length * units > longest ? longest / length : units
}

export const wholePixels = (length: number): number => Math.max(1, Math.round(length))
