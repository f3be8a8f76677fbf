/*
 * Works out the part of a gradient that falls on one glyph when the gradient spans a larger box.
 * The corners of box and glyph are projected onto the gradient's direction, or measured from its
 * focus if it is radial, which gives the glyph's start and end as fractions of the whole. The
 * colours at those two places and the stops between them then form a fill of the glyph's own.
 */
import { Color, TEXT_GRADIENT } from '../../../scene-graph/index.ts'
import { clampRange, cornersOf, type Pair, type Point, type Rect } from '../../backgrounds/index.ts'
import type { RichTextStyle, RichTextStyleOptions, TextFill } from './rich-text-style.ts'

type GlyphGradientSpec = { shape: 'linear' | 'radial'; angle: number; focus: Pair }

const SAME_OFFSET = 1e-6

/**
 * A list with a single colour does not count, which also keeps gradientOffsetsOf from dividing by
 * zero for fills that pass this check.
 */
export function isGradientFill(fill: TextFill): fill is string[] {
  return Array.isArray(fill) && fill.length > 1
}

/** The fill with which one glyph shows its share of a gradient that spans a whole box. */
export function gradientShareOf(
  style: RichTextStyle,
  glyph: Rect,
  box: Rect,
): RichTextStyleOptions {
  if (!isGradientFill(style.fill)) return {}
  const { fill, fillGradientStops } = style
  return projectGradientOntoRect(fill, fillGradientStops, gradientSpecOf(style), glyph, box)
}

export function gradientSpecOf(style: RichTextStyle): GlyphGradientSpec {
  const isHorizontal = style.fillGradientType === TEXT_GRADIENT.LINEAR_HORIZONTAL
  return {
    shape: style.fillGradientShape ?? 'linear',
    angle: style.fillGradientAngle ?? (isHorizontal ? 90 : 180),
    focus: style.fillGradientFocus ?? [0.5, 0.5],
  }
}

/** One offset for each colour; spread evenly unless the stops match the colours. */
export function gradientOffsetsOf(
  colours: readonly string[],
  stops: readonly number[],
): readonly number[] {
  return stops.length === colours.length
    ? stops
    : colours.map((_, index) => index / (colours.length - 1))
}

function projectGradientOntoRect(
  colours: readonly string[],
  stops: readonly number[],
  { shape, angle, focus }: GlyphGradientSpec,
  glyph: Rect,
  box: Rect,
): RichTextStyleOptions {
  const origin = { x: box.x + focus[0] * box.width, y: box.y + focus[1] * box.height }
  // Angle 0 points up, 90 right and 180 down, as y grows downwards.
  const direction = { x: Math.sin((angle * Math.PI) / 180), y: -Math.cos((angle * Math.PI) / 180) }
  const isRadial = shape === 'radial'
  const project = ({ x, y }: Point) =>
    isRadial ? Math.hypot(x - origin.x, y - origin.y) : x * direction.x + y * direction.y

  const [inBox, inGlyph] = [cornersOf(box).map(project), cornersOf(glyph).map(project)]
  // A radial gradient starts at its focus, which is seldom a corner.
  const first = isRadial ? 0 : Math.min(...inBox)
  const span = Math.max(...inBox) - first
  // With a box from 0 to 200 and a glyph from 50 to 100 along the direction, start is 0.25 and end
  // is 0.5; a stop at 0.3 then lands at 0.2 of the glyph. A radial share starts at 0, because the
  // glyph's fill is still drawn from the focus.
  const start = span > 0 && !isRadial ? (Math.min(...inGlyph) - first) / span : 0
  const end = span > 0 ? (Math.max(...inGlyph) - first) / span : 1
  // Without the stops in between, a single line would show only the first and the last colour.
  const between = gradientOffsetsOf(colours, stops).flatMap((offset, index) =>
    offset > start + SAME_OFFSET && offset < end - SAME_OFFSET
      ? [{ at: (offset - start) / (end - start), colour: new Color(colours[index]).toHex() }]
      : [],
  )
  const share = [
    { at: 0, colour: gradientColorAt(colours, stops, start) },
    ...between,
    { at: 1, colour: gradientColorAt(colours, stops, end) },
  ]

  // The focus is restated as a fraction of the glyph's box and may lie outside 0 to 1. A glyph
  // without width or height divides by 1 instead.
  if (isRadial) {
    return {
      fill: share.map(({ colour }) => colour),
      fillGradientStops: share.map(({ at }) => at),
      fillGradientFocus: [
        (origin.x - glyph.x) / (glyph.width || 1),
        (origin.y - glyph.y) / (glyph.height || 1),
      ],
    }
  }
  // The fill can run only down or across, so a slanted angle takes the axis it is closer to.
  const isVertical = Math.abs(direction.y) >= Math.abs(direction.x)
  const isForward = (isVertical ? direction.y : direction.x) >= 0
  // For a direction up or left, both the order and the positions are turned round, so the stops
  // still ascend: 0.2 becomes 0.8.
  if (!isForward) share.reverse()
  return {
    fill: share.map(({ colour }) => colour),
    fillGradientStops: share.map(({ at }) => (isForward ? at : 1 - at)),
    fillGradientType: isVertical ? TEXT_GRADIENT.LINEAR_VERTICAL : TEXT_GRADIENT.LINEAR_HORIZONTAL,
  }
}

function gradientColorAt(
  colours: readonly string[],
  stops: readonly number[],
  position: number,
): string {
  const offsets = gradientOffsetsOf(colours, stops)
  const at = clampRange(position, 0, 1)
  const next = offsets.findIndex((offset) => offset >= at)
  // Index 0 means the place is not past the first stop, and -1 that it lies beyond the last, where
  // at(-1) picks the last colour.
  if (next <= 0) return new Color(colours.at(next)).toHex()
  const [from, to] = [new Color(colours[next - 1]), new Color(colours[next])]
  // The previous offset is below the place and the next is not, so the divisor is above zero. With
  // offsets 0, 0.5 and 1, a place of 0.25 gives a weight of 0.5.
  const weight = (at - offsets[next - 1]!) / (offsets[next]! - offsets[next - 1]!)
  const mix = (channel: 'red' | 'green' | 'blue') =>
    from[channel] + (to[channel] - from[channel]) * weight
  return new Color([mix('red'), mix('green'), mix('blue')]).toHex()
}
