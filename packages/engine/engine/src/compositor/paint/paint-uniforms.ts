/*
 * Translates a paint into the uniforms that the paint shaders read. A solid colour travels in its
 * own uniform with no stops, while a gradient becomes an axis in the units of the box plus its
 * merged stops. Both kinds fill the same set of names, so no value of an earlier paint lingers in
 * the program.
 */
import { isSolidColor } from '@kavrix/editor-document'
import type { Paint, PaletteSlots } from '@kavrix/editor-document'

import type { UniformValues } from '../gl/uniform-values.ts'
import { MOST_PAINT_STOPS } from '../shaders/paint-sources.ts'
import { channelsOf, gradientStops } from './gradient-stops.ts'
import type { Gradient } from './gradient-stops.ts'

type Point = [x: number, y: number]

const PAINT_KINDS = { solid: 0, linear: 1, radial: 2 }

/** Where a gradient begins and ends in a box; of a radial one, its centre and (radius, 0). */
const paintAxis = (paint: Gradient, width: number, height: number): { from: Point; to: Point } => {
  if (paint.gradient === 'radial') {
    const x = paint.focus[0] * width
    const y = paint.focus[1] * height
    // Reaches the farthest corner: in a 160 by 90 box with the focus at (40, 0) that is 120 across
    // and 90 down, so 150.
    const radius = Math.hypot(Math.max(x, width - x), Math.max(y, height - y))
    return { from: [x, y], to: [radius, 0] }
  }
  const angle = (paint.angle * Math.PI) / 180
  // Half the length of the box projected on the direction of the gradient, so that its ends meet
  // the corners. At 45 degrees, 160 by 90 gives offsets of 62.5 each way, from (17.5, 107.5) to
  // (142.5, -17.5).
  const reach = (Math.abs(width * Math.sin(angle)) + Math.abs(height * Math.cos(angle))) / 2
  const dx = Math.sin(angle) * reach
  const dy = -Math.cos(angle) * reach
  return { from: [width / 2 - dx, height / 2 - dy], to: [width / 2 + dx, height / 2 + dy] }
}

export const paintUniforms = (
  paint: Paint,
  width: number,
  height: number,
  palette: PaletteSlots = {},
): UniformValues => {
  const isSolid = isSolidColor(paint)
  const stops = isSolid ? [] : gradientStops(paint, palette)
  // Checked before the arrays are filled, as they have room for no more.
  if (stops.length > MOST_PAINT_STOPS) {
    throw new Error(`A paint has more than ${MOST_PAINT_STOPS} stops: ${stops.length}`)
  }
  const offsets = new Float32Array(MOST_PAINT_STOPS)
  const colours = new Float32Array(MOST_PAINT_STOPS * 4)
  stops.forEach(({ offset, colour }, index) => {
    offsets[index] = offset
    colours.set(colour, index * 4)
  })
  const { from, to } = isSolid ? { from: [0, 0], to: [1, 0] } : paintAxis(paint, width, height)
  return {
    u_paintKind: PAINT_KINDS[isSolid ? 'solid' : paint.gradient],
    u_paintColor: isSolid ? channelsOf(paint, palette) : [0, 0, 0, 0],
    u_paintFrom: from,
    u_paintTo: to,
    u_paintStopCount: stops.length,
    'u_paintOffsets[0]': offsets,
    'u_paintStops[0]': colours,
  }
}
