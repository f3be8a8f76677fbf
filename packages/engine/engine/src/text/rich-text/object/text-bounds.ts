import type { Matrix, Rectangle } from '../../../scene-graph/index.ts'
import {
  type BackgroundFragment,
  backgroundLayersBounds,
  boundsOfPoints,
  cornersOf,
  EMPTY_RECT,
  inflateRect,
  padRect,
  type Rect,
  unionRect,
} from '../../backgrounds/index.ts'
import type { EffectExtents } from '../layout/effect-extents.ts'
import { type RichTextStyle, wrapWidthOf } from '../style/rich-text-style.ts'

/** How far an italic leans out of its box, in em. */
const ITALIC_SLANT = 0.08

/** The box of a text: its glyphs and wrap width, with padding, strokes, shadows and slant. */
export function localBoundsOf(
  glyphs: Rect | undefined,
  layoutHeight: number,
  style: RichTextStyle,
  extents: EffectExtents,
): Rect {
  const { fontSize, boxPaddingPx } = style.resolve()
  const box = { ...(glyphs ?? EMPTY_RECT) }
  box.height = Math.max(box.height, layoutHeight)
  const wrapWidth = wrapWidthOf(style)
  if (wrapWidth < Infinity && box.width < wrapWidth) Object.assign(box, { x: 0, width: wrapWidth })

  const shadowReach = extents.shadowDistancePx * 0.5 + extents.shadowBlurPx * 0.15
  const margin = Math.max(extents.strokeThicknessPx / 2, shadowReach)
  const side = margin + (style.fontStyle === 'italic' ? fontSize * ITALIC_SLANT : 0)
  return padRect(padRect(box, boxPaddingPx), [margin, side, margin, side])
}

/** The box of a text with its glow and all its drawn backgrounds. */
export function renderBoundsOf(
  localBounds: Rect,
  style: RichTextStyle,
  glowRadiusPx: number,
  fragments: readonly BackgroundFragment[],
): Rect {
  const { fontSize } = style.resolve()
  const glowing = inflateRect(localBounds, glowRadiusPx)
  return [{ rect: glowing, spec: style.background ?? [] }, ...fragments]
    .flatMap(({ rect, spec }) => backgroundLayersBounds(rect, fontSize, spec) ?? [])
    .reduce(unionRect, glowing)
}

/** Writes the upright bounds of a transformed rectangle into `out`. */
export function mapRect(rect: Rect, transform: Matrix, out: Rectangle): Rectangle {
  return Object.assign(
    out,
    boundsOfPoints(cornersOf(rect).map((corner) => transform.apply(corner))),
  )
}
