/*
 * Paints collected pieces onto a target texture in list order, so later pieces cover earlier ones.
 * Quads and replays go through the compositor's raster cache by key and are made only when the
 * cache asks for them. A blur is first drawn into a scratch texture covering its part of the area,
 * then blurred onto the target. One drawing object carries the compositor, the area, the scale and
 * the running count of quad rasters through all of this.
 */
import {
  acquireTexture,
  clearTexture,
  type Compositor,
  type CompositorTexture,
  displayTreeProjection,
  drawQuad,
  drawSceneBlur,
  releaseTexture,
  replayDisplayTree,
  requestRaster,
  type Size,
} from '../../compositor/index.ts'
import { glyphKey } from './raster-keys.ts'
import type { BlurPiece, QuadPiece, ReplayPiece, TextRasterPiece } from './raster-pieces.ts'
import type { TextBounds } from './text-layout.ts'

type Projection = ReturnType<typeof displayTreeProjection>
/**
 * Where quads land: the target itself, or the scratch texture of a blur, whose viewport limits
 * drawing to the part in use.
 */
type Surface = { target: CompositorTexture; projection: Projection; viewport?: Size }

type Drawing = Surface & { compositor: Compositor; area: TextBounds; scale: number; glyphs: number }

/** Keeps rounding errors from widening a region by a pixel. */
const PIXEL_TOLERANCE = 0.001

/** Draws the pieces that lie in an area of the layout, and counts the rasters that it had to make. */
export function drawPieces(
  compositor: Compositor,
  target: CompositorTexture,
  pieces: readonly TextRasterPiece[],
  area: TextBounds,
  scale: number,
): { glyphs: number; replayed: number } {
  const { stats } = compositor.textCache
  // The statistics belong to the compositor and keep running, so only the difference counts. Quad
  // rasters, pictures included, are counted in their own callback; the remaining misses are
  // replays.
  const missesBefore = stats.misses
  const drawing: Drawing = {
    compositor,
    target,
    area,
    scale,
    projection: displayTreeProjection(area, true),
    glyphs: 0,
  }
  for (const piece of pieces) {
    if (piece.kind === 'quad') drawQuadPiece(drawing, piece, drawing)
    else if (piece.kind === 'blur') drawBlurPiece(drawing, piece)
    else drawReplayPiece(drawing, piece)
  }
  return { glyphs: drawing.glyphs, replayed: stats.misses - missesBefore - drawing.glyphs }
}

function drawQuadPiece(
  drawing: Drawing,
  piece: QuadPiece,
  { target, projection, viewport }: Surface,
): void {
  const { width, height } = piece
  // Mipmaps are made only if both sides are powers of two, as with 256 by 128. The sampling below
  // has to follow the same test, since it reads the levels made here.
  const mipmaps = width === nextPowerOfTwo(width) && height === nextPowerOfTwo(height)
  const { handle } = requestRaster(drawing.compositor, piece.key, () => {
    drawing.glyphs++
    return { image: piece.image(), width, height, mipmaps, metadata: undefined }
  })
  drawQuad(drawing.compositor, handle, {
    target,
    viewport,
    sceneQuad: { corners: piece.corners, projection },
    tint: piece.tint,
    blend: piece.blend,
    sourceWindow: piece.window,
    sourceSampling: mipmaps ? 'mipmap' : 'linear',
  })
}

function drawBlurPiece(drawing: Drawing, piece: BlurPiece): void {
  const { compositor, target, projection, area, scale } = drawing
  const [minX, minY, maxX, maxY] = piece.box
  // The blur's reach is cut to the area and put on whole target pixels. A piece wholly outside
  // ends with a count of zero or less and is skipped before any texture is taken.
  const [x, width] = pixelRangeOf(
    minX - piece.padding - area.x,
    maxX + piece.padding - area.x,
    area.width,
    scale,
  )
  const [y, height] = pixelRangeOf(
    minY - piece.padding - area.y,
    maxY + piece.padding - area.y,
    area.height,
    scale,
  )
  if (width <= 0 || height <= 0) return
  // Computed back from whole pixels, so that a scratch pixel and a target pixel cover the same
  // spot.
  const region = {
    x: area.x + x / scale,
    y: area.y + y / scale,
    width: width / scale,
    height: height / scale,
  }
  const viewport = { width, height }

  const isWhole = width === target.width && height === target.height
  // Rounding up lets regions of similar size ask for the same texture: widths from 17 to 32 all
  // take 32. The viewport keeps the surplus out of the drawing.
  const sizeOf = (pixels: number) => (isWhole ? pixels : nextPowerOfTwo(pixels))
  const scratch = acquireTexture(compositor.texturePool, sizeOf(width), sizeOf(height))
  try {
    clearTexture(compositor, scratch)
    if (piece.replay) {
      replayDisplayTree(
        compositor,
        piece.replay,
        scratch,
        { ...region, root: false },
        glyphKey,
        viewport,
        true,
        scale,
      )
    } else {
      const surface = {
        target: scratch,
        projection: displayTreeProjection(region, false),
        viewport,
      }
      for (const quad of piece.quads) drawQuadPiece(drawing, quad, surface)
    }
    drawSceneBlur(
      compositor,
      scratch,
      region,
      target,
      projection,
      piece.strength,
      piece.quality,
      scale,
    )
  } finally {
    // Given back even if drawing throws, or the pool would lose the texture.
    releaseTexture(compositor.texturePool, scratch)
  }
}

function pixelRangeOf(
  from: number,
  to: number,
  limit: number,
  scale: number,
): [first: number, count: number] {
  // The range grows outwards to whole pixels. From 2.3 to 10.1 at scale 2 it starts at pixel 4 and
  // ends before 21, so it counts 17. An end of 20.0000001 pixels still gives 20, thanks to the
  // tolerance.
  const first = Math.floor(Math.max(0, from) * scale + PIXEL_TOLERANCE)
  return [first, Math.ceil(Math.min(limit, to) * scale - PIXEL_TOLERANCE) - first]
}

/**
 * Gives 512 for 300 and leaves 256 alone. Sizes below 1 count as 1, because the logarithm of 0 is
 * not finite.
 */
const nextPowerOfTwo = (size: number): number => 2 ** Math.ceil(Math.log2(Math.max(1, size)))

function drawReplayPiece(
  { compositor, target, area, scale }: Drawing,
  { key, node, box }: ReplayPiece,
): void {
  const [x, y] = box
  // The raster gets whole pixels, and its size in units follows from them, so it is not stretched
  // when drawn. A box 10.3 wide at scale 2 takes 21 pixels, hence 10.5 units.
  const pixels = { width: Math.ceil((box[2] - x) * scale), height: Math.ceil((box[3] - y) * scale) }
  const [width, height] = [pixels.width / scale, pixels.height / scale]
  // Moves the corner of the box to the raster's origin. The result does not depend on the area, so
  // one cached raster serves any area that shows the piece.
  const render = (raster: CompositorTexture) =>
    replayDisplayTree(
      compositor,
      node,
      raster,
      { x: 0, y: 0, width, height, root: true, translate: [-x, -y] },
      glyphKey,
      undefined,
      false,
      scale,
    )
  const { handle } = requestRaster(
    compositor,
    key,
    () => ({ ...pixels, metadata: undefined, render }),
    false,
  )
  drawQuad(compositor, handle, {
    target,
    units: scale,
    x: x - area.x + width / 2,
    y: y - area.y + height / 2,
    width,
    height,
  })
}
