/*
 * Turns the stops of a gradient into one list sorted by offset, with palette slots resolved to
 * channels. Without opacity stops the colours keep their own alpha. With them, both lists are
 * sampled at every offset that either one has, and the opacity stops replace the alpha of the
 * colours.
 */
import { parseCssColor, resolvePaletteColor } from '@kavrix/editor-document'
import type { Color, Paint, PaletteSlots, Rgba } from '@kavrix/editor-document'

export type Gradient = Exclude<Paint, Color>

type GradientList = {
  stops: readonly { offset: number; color: Color }[]
  opacityStops?: readonly { offset: number; alpha: number }[]
}

/** Straight colour, each channel a multiple of 1 / 255. */
export type ResolvedStop = { offset: number; colour: Rgba }

type Stop = { offset: number; channels: readonly number[] }

export const channelsOf = (colour: Color, palette: PaletteSlots): Rgba =>
  parseCssColor(resolvePaletteColor(colour, palette))

const quantised = (channels: readonly number[]): Rgba =>
  channels.map((channel) => Math.round(channel * 255) / 255) as Rgba

const byOffset = (a: Stop, b: Stop): number => a.offset - b.offset

/** One value, or at a hard edge the value before it and the value after it. */
const valuesAt = (stops: readonly Stop[], offset: number): (readonly number[])[] => {
  const exact = stops.filter((stop) => stop.offset === offset).map((stop) => stop.channels)
  if (exact.length > 0) return exact.length > 1 ? [exact[0]!, exact.at(-1)!] : exact
  const below = stops.findLast((stop) => stop.offset < offset)
  const above = stops.find((stop) => stop.offset > offset)
  if (!below || !above) return [(below ?? above)!.channels]
  // With red at 0.2 and blue at 1, offset 0.4 gives a share of 0.2 / 0.8 = 0.25, so red 0.75 and
  // blue 0.25.
  const share = (offset - below.offset) / (above.offset - below.offset)
  return [below.channels.map((value, index) => value + (above.channels[index]! - value) * share)]
}

/** The colour stops and the opacity stops of a gradient as one sorted list. */
export const gradientStops = (
  paint: Gradient | GradientList,
  palette: PaletteSlots = {},
): ResolvedStop[] => {
  // The sort is stable, so stops at the same offset keep their given order, which decides the two
  // sides of a hard edge. It sorts the mapped copy and leaves the paint as it was.
  const colours = paint.stops
    .map(({ offset, color }) => ({ offset, channels: channelsOf(color, palette) }))
    .sort(byOffset)
  if (!paint.opacityStops?.length) {
    return colours.map(({ offset, channels }) => ({ offset, colour: quantised(channels) }))
  }
  const alphas = paint.opacityStops
    .map(({ offset, alpha }) => ({ offset, channels: [alpha] }))
    .sort(byOffset)
  const offsets = new Set([...colours, ...alphas].sort(byOffset).map(({ offset }) => offset))
  return [...offsets].flatMap((offset) => {
    const colour = valuesAt(colours, offset)
    const alpha = valuesAt(alphas, offset)
    // A hard edge in either list yields two stops. The list without an edge has one value there,
    // which both 0 and -1 pick.
    const sides = colour.length > 1 || alpha.length > 1 ? [0, -1] : [0]
    return sides.map((side) => ({
      offset,
      colour: quantised([...colour.at(side)!.slice(0, 3), ...alpha.at(side)!]),
    }))
  })
}
