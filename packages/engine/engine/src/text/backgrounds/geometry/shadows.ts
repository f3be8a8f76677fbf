/*
 * Converts shadows and glows from multiples of the font size into pixels, and supplies the
 * silhouette that casts them and the area they reach. A glow is planned as a shadow without
 * offset, but with its own passes and blend mode, so both share one kind of plan.
 */
import type { BackgroundLayer, GlowBlend, LayerGlow, LayerShadow } from '../background-layer.ts'
import { glowPasses } from '../glow-passes.ts'
import { markerStroke } from './marker.ts'
import { inflateRect, type Rect, unionRect } from './rectangles.ts'
import { backgroundShapeGeometry, type ShapeGeometry } from './shapes.ts'

/** A shadow, or the glow of a shape, in pixels. */
export type ShadowPlan = {
  color: string
  dx: number
  dy: number
  blurPx: number
  spreadPx: number
  alpha: number
  passes: number
  blend?: GlowBlend
}

export function shadowPlan(shadow: LayerShadow, fontSizePx: number): ShadowPlan {
  const [dx, dy] = shadow.offset ?? [0, 0]
  return {
    color: shadow.color,
    dx: dx * fontSizePx,
    dy: dy * fontSizePx,
    blurPx: (shadow.blur ?? 0) * fontSizePx,
    spreadPx: (shadow.spread ?? 0) * fontSizePx,
    alpha: shadow.opacity ?? 1,
    passes: 1,
  }
}

/**
 * A strength of 2.5 becomes 3 passes, since a started pass counts as a whole one.
 */
export function glowShadowPlan(glow: LayerGlow, fontSizePx: number): ShadowPlan {
  return {
    ...shadowPlan({ color: glow.color, blur: glow.radius }, fontSizePx),
    passes: glowPasses(glow.strength).passes,
    blend: glow.blend ?? 'normal',
  }
}

/**
 * A marker casts the outline of its whole stroke and not its strands, so the dry gaps do not show
 * in the shadow.
 */
export function shadowSilhouette(layer: BackgroundLayer, rect: Rect): ShapeGeometry {
  return layer.kind === 'marker'
    ? { kind: 'polygon', points: markerStroke(rect, layer.marker, layer.seed) }
    : backgroundShapeGeometry(rect, layer.box?.shape, layer.box?.radius, layer.seed)
}

/** The rectangle together with all that its shadow reaches. */
export function shadowExtent(rect: Rect, { dx, dy, spreadPx, blurPx }: ShadowPlan): Rect {
  // The unmoved rectangle is part of the result: a 100 by 40 box with `dx` 50 and no blur or
  // spread gives 150 by 40.
  return unionRect(
    rect,
    inflateRect({ ...rect, x: rect.x + dx, y: rect.y + dy }, spreadPx + blurPx),
  )
}
