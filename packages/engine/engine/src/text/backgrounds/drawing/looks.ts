/*
 * Turns one placed layer into display objects, by the kind of its look. Each kind gives a stack to
 * put behind the text, and a sketch may also give a part for the front and a function that redraws
 * it. Lengths in em become pixels here through the font size, while the outlines come from the
 * geometry helpers. Painted gradients, shadows and glows go through the cache of the request under
 * its key, so that drawing again can reuse them.
 */
import {
  type Container,
  Graphics,
  LINE_CAP,
  LINE_JOIN,
  Matrix,
  NineSlicePlane,
  type Texture,
} from '../../../scene-graph/index.ts'
import type { TextureFit } from '../background-layer.ts'
import { frameArms } from '../geometry/frame.ts'
import { MARKER_FRAGMENT_SEED_STEP, markerPassCount, markerStrands } from '../geometry/marker.ts'
import type { Point } from '../geometry/rectangles.ts'
import { glowShadowPlan, shadowPlan } from '../geometry/shadows.ts'
import { backgroundCornerRadius, backgroundShapeGeometry } from '../geometry/shapes.ts'
import { sketchLoops, sketchSegments, trimPolyline } from '../geometry/sketch.ts'
import { beginBackgroundFill } from './background-fills.ts'
import { type PlacedLayer, radialGlowSprites, shadowSprite } from './soft-looks.ts'

export type LookRequest = PlacedLayer & {
  /** The place of the fragment among those of its text. */
  index: number
  /**
   * Undefined means there is no picture to show yet, and the fill colour is drawn instead.
   */
  pictureOf: (address: string, fit: TextureFit) => Texture | undefined
}

export type DrawnLook = {
  /** Bottom to top. */
  behind: Container[]
  front?: Container
  /** Draws a sketch up to a share of its length. */
  redraw?: (progress: number) => void
}

const MARKER_PASS_SEED_STEP = 101
const STROKE_ALIGNMENT = { inner: 0, center: 0.5, outer: 1 }

/**
 * There is no default case, so a new layer kind needs its own case here.
 */
export function drawLook(request: LookRequest): DrawnLook {
  switch (request.layer.kind) {
    case 'frame':
      return { behind: [drawFrame(request)] }
    case 'sketch':
      return drawSketch(request)
    case 'marker':
      // Shadows come first in the list because it runs from bottom to top.
      return { behind: [...drawShadows(request), ...drawMarker(request)] }
    case 'radial-glow':
      return { behind: radialGlowSprites(request) }
    case 'shape':
      return { behind: [...drawShadows(request), ...drawShapeLook(request)] }
  }
}

function drawShadows(request: LookRequest): Container[] {
  // The index goes into the texture's name, or several shadows of one layer would replace each
  // other in the cache.
  return (request.layer.shadows ?? []).map((shadow, index) =>
    shadowSprite(request, `shadow${index}`, shadowPlan(shadow, request.fontSizePx)),
  )
}

function drawFrame(request: LookRequest): Graphics {
  const { layer, box } = request
  const graphics = new Graphics()
  const radius = backgroundCornerRadius(box, 'rect', layer.box?.radius)
  for (const arm of frameArms(box, layer.frame, radius)) strokeLine(graphics, arm, request)
  // The opacity of the fill dims the frame too, although it consists of strokes alone.
  graphics.alpha = layer.fill?.opacity ?? 1
  return graphics
}

function drawSketch(request: LookRequest): DrawnLook {
  const { layer, box } = request
  const segments = sketchSegments(
    sketchLoops(box, layer.sketch, layer.seed),
    box,
    layer.sketch?.front,
  )
  const behind = new Graphics()
  // Without a segment in front there is no front object at all, so callers must expect undefined.
  const front = segments.some((segment) => segment.front) ? new Graphics() : undefined
  const redraw = (progress: number) => {
    behind.clear()
    front?.clear()
    for (const { points, from, to, front: isFront } of segments) {
      // Progress runs over the whole sketch and is turned into a share of this segment: from 0.5
      // to 1, progress 0.75 draws half of it. The share is negative before the segment's turn and
      // above 1 after it. A segment of no length gets 1, which avoids dividing by zero.
      const drawn = trimPolyline(points, to > from ? (progress - from) / (to - from) : 1)
      strokeLine(isFront ? front! : behind, drawn, request)
    }
  }
  // The sketch starts out complete; a pose with less progress has to call redraw afterwards.
  redraw(1)
  return { behind: [behind], front, redraw }
}

function strokeLine(
  graphics: Graphics,
  points: readonly Point[],
  { layer, fontSizePx }: LookRequest,
): void {
  const [first, ...rest] = points
  // A line needs two points, and a trimmed segment may have fewer.
  if (!first || rest.length === 0) return
  const { width = 0.05, color = '#ffffff' } = layer.stroke ?? {}
  // The width is in em: the default of 0.05 is one pixel at a font size of 20.
  graphics.lineStyle({
    width: width * fontSizePx,
    color,
    cap: LINE_CAP.ROUND,
    join: LINE_JOIN.ROUND,
  })
  graphics.moveTo(first.x, first.y)
  for (const { x, y } of rest) graphics.lineTo(x, y)
}

function drawMarker({ layer, box, index }: LookRequest): Graphics[] {
  // The fragment's place shifts the seed, so fragments of one text differ yet look the same at
  // every redraw. Each pass adds another 101: with seed 0, the first fragment's passes use 0, 101
  // and 202.
  const seed = (layer.seed ?? 0) + index * MARKER_FRAGMENT_SEED_STEP
  return Array.from({ length: markerPassCount(layer.marker) }, (_, pass) => {
    const graphics = new Graphics().beginFill(layer.fill?.color ?? '#ffd400')
    for (const strand of markerStrands(box, layer.marker, seed + pass * MARKER_PASS_SEED_STEP)) {
      graphics.drawPolygon(strand)
    }
    graphics.alpha = layer.fill?.opacity ?? 1
    return graphics.endFill()
  })
}

function drawShapeLook(request: LookRequest): Container[] {
  const { glow, fill, stroke } = request.layer
  // A stretched picture takes the place of the gradient, the glow and the stroke. With any other
  // fit, a gradient wins over the picture.
  if (fill?.textureUrl && fill.textureFit === 'stretch') {
    const picture = drawStretchedPicture(request, request.pictureOf(fill.textureUrl, 'stretch'))
    picture.alpha = fill.opacity ?? 1
    return [picture]
  }
  // A stroke alone still draws the shape, only without a fill.
  const hasFill = Boolean(fill?.color || fill?.gradient || fill?.textureUrl)
  return [
    ...(glow ? [shadowSprite(request, 'glow', glowShadowPlan(glow, request.fontSizePx))] : []),
    ...(hasFill || stroke ? [drawShape(request, hasFill)] : []),
  ]
}

function drawStretchedPicture(
  { layer, box }: LookRequest,
  picture: Texture | undefined,
): Container {
  if (!picture) {
    return new Graphics()
      .beginFill(layer.fill?.color ?? '#000000')
      .drawRect(box.x, box.y, box.width, box.height)
      .endFill()
  }
  // The slice is ordered top, right, bottom, left, but the plane takes left, top, right, bottom.
  const [top, right, bottom, left] = layer.fill?.slice ?? [0, 0, 0, 0]
  const plane = new NineSlicePlane(picture, left, top, right, bottom)
  plane.position.set(box.x, box.y)
  // The plane never gets narrower than its two fixed borders: slices of 10 and 10 in a box 15 wide
  // give 20.
  plane.width = Math.max(left + right, box.width)
  plane.height = Math.max(top + bottom, box.height)
  return plane
}

function drawShape(request: LookRequest, hasFill: boolean): Graphics {
  const { layer, box, fontSizePx } = request
  const graphics = new Graphics()
  // Line and fill styles must be set before the shape is drawn, since they apply to what is drawn
  // after them.
  if (layer.stroke) {
    const { width, color, align = 'center' } = layer.stroke
    graphics.lineStyle({ width: width * fontSizePx, color, alignment: STROKE_ALIGNMENT[align] })
  }
  if (hasFill) beginShapeFill(graphics, request)
  const shape = backgroundShapeGeometry(box, layer.box?.shape, layer.box?.radius, layer.seed)
  if (shape.kind === 'ellipse') graphics.drawEllipse(shape.cx, shape.cy, shape.rx, shape.ry)
  // The library tells inside from outside by a clockwise outline.
  else if (shape.kind === 'polygon') graphics.drawPolygon(shape.points.toReversed())
  else graphics.drawRoundedRect(shape.x, shape.y, shape.width, shape.height, shape.radius)
  graphics.alpha = layer.fill?.opacity ?? 1
  return graphics.endFill()
}

function beginShapeFill(
  graphics: Graphics,
  { layer, box, key, cache, pictureOf }: LookRequest,
): void {
  const fill = layer.fill ?? {}
  const texture = !fill.gradient && fill.textureUrl ? pictureOf(fill.textureUrl, 'tile') : undefined
  // Covers gradients, plain colours and pictures that are not there yet.
  if (!texture) return beginBackgroundFill(graphics, fill, box, cache, key)
  const scale = fill.textureScale ?? 1
  // Moving the pattern to the box makes the tiles start at its corner, wherever the box lies.
  graphics.beginTextureFill({
    texture,
    matrix: new Matrix().scale(scale, scale).translate(box.x, box.y),
  })
}
