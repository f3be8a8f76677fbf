/*
 * Draws the blurred looks, glows and shadows, as sprites over canvas textures from the cache. A
 * radial glow is one small square picture stretched over its area, whereas a shadow is painted
 * from the silhouette of its shape. Large shadows are painted smaller and scaled up again by the
 * sprite. Alpha and blend mode are set on the sprite, so that neither is part of the painting.
 */
import { Color, Sprite } from '../../../scene-graph/index.ts'
import type { BackgroundLayer } from '../background-layer.ts'
import { boundsOfPoints, inflateRect, type Rect } from '../geometry/rectangles.ts'
import { shadowExtent, type ShadowPlan, shadowSilhouette } from '../geometry/shadows.ts'
import type { ShapeGeometry } from '../geometry/shapes.ts'
import { GLOW_BLEND_MODES, glowPasses } from '../glow-passes.ts'
import type { CanvasTextureCache } from './canvas-texture-cache.ts'

/** One layer at the place where it is drawn; `key` names its textures in the cache. */
export type PlacedLayer = {
  layer: BackgroundLayer
  box: Rect
  fontSizePx: number
  key: string
  cache: CanvasTextureCache
}

const RADIAL_GLOW_SIDE = 256
const MAX_SHADOW_SIDE = 2048
/** A canvas blur has faded away only at one and a half times its nominal width. */
const BLUR_TAIL = 1.5

export function radialGlowSprites({ layer, box, fontSizePx, key, cache }: PlacedLayer): Sprite[] {
  const { glow } = layer
  if (!glow) return []
  // The colour alone is the signature: radius, strength and blend change only the sprites and need
  // no new painting.
  const { texture } = cache.get(`${key}:radial`, glow.color, {
    width: RADIAL_GLOW_SIDE,
    height: RADIAL_GLOW_SIDE,
    paint(context, side) {
      const centre = side / 2
      const paint = context.createRadialGradient(centre, centre, 0, centre, centre, centre)
      paint.addColorStop(0, glow.color)
      // Fades to the same colour without alpha. Canvas gradients mix colours before alpha is
      // applied, so a transparent black would darken the rim.
      paint.addColorStop(1, new Color(glow.color).setAlpha(0).toRgbaString())
      context.fillStyle = paint
      context.fillRect(0, 0, side, side)
    },
  })
  const area = inflateRect(box, glow.radius * fontSizePx)
  const { passes, tailAlpha } = glowPasses(glow.strength)
  return Array.from({ length: passes }, (_, pass) => {
    const sprite = new Sprite(texture)
    sprite.position.set(area.x, area.y)
    sprite.scale.set(area.width / RADIAL_GLOW_SIDE, area.height / RADIAL_GLOW_SIDE)
    // Whole passes show at full alpha, and the last one carries what remains of the strength.
    sprite.alpha = pass === passes - 1 ? tailAlpha : 1
    sprite.blendMode = GLOW_BLEND_MODES[glow.blend ?? 'normal']
    return sprite
  })
}

export function shadowSprite(
  { layer, box, key, cache }: PlacedLayer,
  name: string,
  plan: ShadowPlan,
): Sprite {
  // The silhouette is taken at the origin, so a box that moves without changing size keeps its
  // texture.
  const silhouette = shadowSilhouette(layer, { ...box, x: 0, y: 0 })
  // A negative spread must not shrink the area, and the blur gets room for its tail: 10 pixels of
  // blur reserve 15.
  const area = shadowExtent(boundsOf(silhouette), {
    ...plan,
    spreadPx: Math.max(0, plan.spreadPx),
    blurPx: plan.blurPx * BLUR_TAIL,
  })
  // The longer side is limited to 2048: an area 4096 wide is painted at half size.
  const scale = Math.min(1, MAX_SHADOW_SIDE / Math.max(area.width, area.height))
  // Rounding the numbers keeps changes of less than a pixel from causing a new painting in most
  // cases.
  const signature = JSON.stringify([silhouette, plan], (_, value: unknown) =>
    typeof value === 'number' ? Math.round(value) : value,
  )
  const { texture } = cache.get(`${key}:${name}`, signature, {
    width: area.width * scale,
    height: area.height * scale,
    paint(context) {
      context.scale(scale, scale)
      // Puts the corner of the area at the canvas corner, as it may start at negative coordinates.
      context.translate(-area.x, -area.y)
      paintShadow(context, pathOf(silhouette), plan, scale)
    },
  })
  const sprite = new Sprite(texture)
  sprite.position.set(box.x + area.x, box.y + area.y)
  sprite.scale.set(1 / scale)
  sprite.alpha = plan.alpha
  sprite.blendMode = GLOW_BLEND_MODES[plan.blend ?? 'normal']
  return sprite
}

function paintShadow(
  context: CanvasRenderingContext2D,
  path: Path2D,
  plan: ShadowPlan,
  scale: number,
): void {
  context.save()
  context.translate(plan.dx, plan.dy)
  context.shadowColor = context.fillStyle = context.strokeStyle = plan.color
  // The canvas does not apply its transform to the blur of a shadow, so the scale is multiplied in
  // here. The line width does follow the transform.
  context.shadowBlur = plan.blurPx * scale
  // A stroke lies half inside the outline, so twice the spread reaches outwards by the spread.
  context.lineWidth = 2 * plan.spreadPx
  context.lineJoin = 'round'
  // Painting repeatedly in one place makes the soft edge denser.
  for (let pass = 0; pass < plan.passes; pass++) {
    context.fill(path)
    if (plan.spreadPx > 0) context.stroke(path)
  }
  // Drops the offset and the shadow settings, so that the cut below falls exactly on the shape and
  // has a sharp edge.
  context.restore()
  // A shadow must not show through a look that is not opaque.
  context.globalCompositeOperation = 'destination-out'
  context.fill(path)
}

function pathOf(shape: ShapeGeometry): Path2D {
  const path = new Path2D()
  if (shape.kind === 'ellipse')
    path.ellipse(shape.cx, shape.cy, shape.rx, shape.ry, 0, 0, 2 * Math.PI)
  else if (shape.kind === 'polygon') for (const { x, y } of shape.points) path.lineTo(x, y)
  else path.roundRect(shape.x, shape.y, shape.width, shape.height, shape.radius)
  path.closePath()
  return path
}

/** A circle and a tilted marker reach beyond their box. */
function boundsOf(shape: ShapeGeometry): Rect {
  if (shape.kind === 'roundedRect') return shape
  // Relies on the polygon having at least one point.
  if (shape.kind === 'polygon') return boundsOfPoints(shape.points)!
  const { cx, cy, rx, ry } = shape
  return { x: cx - rx, y: cy - ry, width: 2 * rx, height: 2 * ry }
}
