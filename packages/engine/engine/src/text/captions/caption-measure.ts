/*
 * Works out the pixel sizes that place a caption and the width of the box around it.
 * measureCaptionStyle resolves one style to padding, offset and line metrics.
 * captionContainerWidth combines such a measure with the blocks, the active styles and the room
 * that entries ask for, to get one width that fits all the blocks.
 */
import type {
  ActiveTextStyle,
  CaptionAnimation,
  PaletteSlots,
  TextStyle,
} from '@kavrix/editor-document'

import type { Edges } from '../backgrounds/index.ts'
import { toRichTextStyle } from '../clips/index.ts'
import { OpacityStopsTextStyle } from '../rich-text/index.ts'
import type { CaptionBlock, MeasureLine } from './caption-blocks.ts'
import { wordMetricsOf } from './word-metrics.ts'

/** In pixels. */
export type CaptionMeasure = {
  /**
   * In the order top, right, bottom, left.
   */
  padding: Edges
  placementOffset: { x: number; y: number }
  fontSize: number
  /** From one baseline to the next. */
  linePitch: number
  lineBoxHeight: number
  measureLine: MeasureLine
}

const ITALIC_OFFSET_EM = 0.08
const ITALIC_REACH = 20

const richStyleOf = (style: TextStyle, palette: PaletteSlots) =>
  new OpacityStopsTextStyle(toRichTextStyle(style, palette))

export function measureCaptionStyle(style: TextStyle, palette: PaletteSlots = {}): CaptionMeasure {
  const rich = richStyleOf(style, palette)
  const { fontSize, strokeThicknessPx, boxPaddingPx, dropShadowDistancePx, dropShadowBlurPx } =
    rich.resolve()
  const [top, right, bottom, left] = boxPaddingPx
  // Half the distance plus a small share of the blur: a distance of 10 and a blur of 20 give 5 + 3
  // = 8. Without a shadow it is 0, and the resolved distances do not count.
  const shadowReach = rich.dropShadow ? dropShadowDistancePx / 2 + 0.15 * dropShadowBlurPx : 0
  // The larger of the two counts, not their sum.
  const reach = Math.max(strokeThicknessPx / 2, shadowReach)
  // An italic style of 50 pixels adds 4, and to the horizontal offset only.
  const slant = rich.fontStyle === 'italic' ? ITALIC_OFFSET_EM * fontSize : 0
  const { linePitch, lineBoxHeight, measureLine } = wordMetricsOf(rich)
  return {
    padding: [top, right, bottom, left],
    placementOffset: { x: -(right + left) / 2 - reach - slant, y: -(top + bottom) / 2 - reach },
    fontSize,
    linePitch,
    lineBoxHeight,
    measureLine,
  }
}

/** The width of a box that holds every block with its effects, active styles and entries. */
export function captionContainerWidth(
  blocks: readonly CaptionBlock[],
  style: TextStyle,
  activeWord: ActiveTextStyle | undefined,
  activeLine: ActiveTextStyle | undefined,
  animations: readonly CaptionAnimation[] = [],
  palette: PaletteSlots,
  measure: CaptionMeasure,
): number {
  // The empty object gives the base style itself. Active styles are merged over it, so a field
  // they leave out keeps its base value.
  const [base, word, line] = [{}, activeWord, activeLine].map((active) =>
    extentOf({ ...style, ...active }, palette),
  ) as [Extent, Extent, Extent]
  // A set, so that a repeated word is measured once.
  const texts = new Set(
    blocks.flatMap(({ lines }) => lines.flatMap(({ words }) => words.map(({ text }) => text))),
  )
  // Measured in the base style; growth through active styles and entries is added as a factor
  // below.
  const widestWord = largest([...texts].map((text) => measure.measureLine([text])))
  const widestBlock = largest(blocks.map(({ textWidth }) => textWidth))
  // Growth on one side, hence the half. A word of 100 that goes from size 50 to 60 has a scale of
  // 1.2 and needs 20 more, 10 on each side. A scale below 1 gives a negative number, which largest
  // raises to 0.
  const growthOf = (wordScale: number, lineScale: number) =>
    largest([(wordScale - 1) * widestWord, (lineScale - 1) * widestBlock]) / 2

  const [wordRoom, lineRoom] = [roomOf(animations, 'word'), roomOf(animations, 'line')]
  // Adds what may occur together on one side: effects, a larger active font, the scale of an entry
  // and the tilt of a line box, taken as half its height times the sine.
  const sides =
    largest([base.reach, word.reach, line.reach]) +
    growthOf(word.fontSize / base.fontSize, line.fontSize / base.fontSize) +
    growthOf(wordRoom.scale, lineRoom.scale) +
    (measure.lineBoxHeight / 2) * Math.max(wordRoom.sine, lineRoom.sine)
  return widestBlock + measure.padding[1] + measure.padding[3] + 2 * sides
}

type Extent = { fontSize: number; reach: number }

function extentOf(style: TextStyle, palette: PaletteSlots): Extent {
  const rich = richStyleOf(style, palette)
  const { fontSize, strokeThicknessPx, dropShadowDistancePx, dropShadowBlurPx } = rich.resolve()
  // Only the horizontal part of the shadow's distance matters for a width. At an angle of 0, a
  // distance of 10 and a blur of 4 reach 14; the absolute value lets a shadow to the left count as
  // much as one to the right.
  const shadow = rich.dropShadow
    ? dropShadowBlurPx + Math.abs(Math.cos(rich.dropShadowAngle) * dropShadowDistancePx)
    : 0
  return {
    fontSize,
    reach: strokeThicknessPx + shadow + (rich.fontStyle === 'italic' ? ITALIC_REACH : 0),
  }
}

/**
 * Considers entries of the given trigger that ask for room. With none, scale and sine are 0, and
 * growthOf turns that scale into no growth.
 */
function roomOf(animations: readonly CaptionAnimation[], trigger: 'word' | 'line') {
  const rooms = animations.flatMap((one) =>
    one.phase === 'in' && one.trigger === trigger && one.room ? [one.room] : [],
  )
  return {
    scale: largest(rooms.map(({ scale }) => scale)),
    sine: largest(rooms.map(({ rotation }) => Math.sin((rotation * Math.PI) / 180))),
  }
}

/** At least 0. */
const largest = (values: readonly number[]): number =>
  values.reduce((most, value) => Math.max(most, value), 0)
