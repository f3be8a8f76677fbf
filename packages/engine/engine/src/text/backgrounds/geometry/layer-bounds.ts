/*
 * Estimates the upright area that layers paint around a text. For each layer the box is padded,
 * widened to the outline of its look, grown by stroke and glow, joined with its shadows and turned
 * last. The areas are then united; without layers the result is `undefined`.
 */
import type { BackgroundLayer } from '../background-layer.ts'
import { MARKER_FRAGMENT_SEED_STEP, markerBounds } from './marker.ts'
import {
  centreOf,
  inflateRect,
  type Rect,
  rotatedBounds,
  unionOfRects,
  unionRect,
} from './rectangles.ts'
import { shadowExtent, shadowPlan } from './shadows.ts'
import { paddedBackgroundBox } from './shapes.ts'
import { sketchBounds } from './sketch.ts'

/**
 * The share of a stroke's width that falls outside the outline.
 */
const STROKE_REACH = { inner: 0, center: 0.5, outer: 1 }
const SAMPLED_MARKER_SEEDS = 6

/** The area that layers around a text can paint. */
export function backgroundLayersBounds(
  text: Rect,
  fontSizePx: number,
  layers: readonly BackgroundLayer[],
): Rect | undefined {
  return unionOfRects(layers.map((layer) => backgroundLayerBounds(text, fontSizePx, layer)))
}

function backgroundLayerBounds(text: Rect, fontSizePx: number, layer: BackgroundLayer): Rect {
  const box = paddedBackgroundBox(text, fontSizePx, layer.box)
  const stroke = layer.kind === 'marker' ? undefined : layer.stroke
  const strokeEm = stroke ? stroke.width * STROKE_REACH[stroke.align ?? 'center'] : 0
  const look = inflateRect(
    lookBounds(box, layer),
    (strokeEm + (layer.glow?.radius ?? 0)) * fontSizePx,
  )
  const shadows = (layer.shadows ?? []).map((shadow) =>
    shadowExtent(box, shadowPlan(shadow, fontSizePx)),
  )
  return rotatedBounds(shadows.reduce(unionRect, look), layer.box?.rotation ?? 0)
}

function lookBounds(box: Rect, layer: BackgroundLayer): Rect {
  const seed = layer.seed ?? 0
  if (layer.kind === 'sketch') return sketchBounds(box, layer.sketch, seed)
  if (layer.kind === 'marker') {
    // Fragments draw with different seeds, so the bounds join several of them: 0, 37, 74 and on to
    // 185 for a layer without a seed.
    return Array.from({ length: SAMPLED_MARKER_SEEDS }, (_, index) =>
      markerBounds(box, layer.marker, seed + index * MARKER_FRAGMENT_SEED_STEP),
    ).reduce(unionRect)
  }
  // A circle passes through the corners of its box and so juts out past the sides: 100 by 40 gives
  // a radius of about 53.9.
  if (layer.kind !== 'shape' || layer.box?.shape !== 'circle') return box
  return inflateRect(
    { ...centreOf(box), width: 0, height: 0 },
    Math.hypot(box.width, box.height) / 2,
  )
}
