/*
 * Turns a rich text style into pixel measurements for captions that are set word by word.
 * `wordMetricsOf` derives one non-wrapping pixel style, and the functions it returns go on
 * measuring with it.
 */
import { measureText, type RichTextStyle } from '../rich-text/index.ts'
import type { MeasureLine } from './caption-blocks.ts'

export type WordMetrics = {
  linePitch: number
  lineBoxHeight: number
  spaceWidth: number
  widthOf: (text: string) => number
  measureLine: MeasureLine
}

/** The style of one caption word: every length in pixels, no wrapping. */
export function wordStyleOf(style: RichTextStyle): RichTextStyle {
  // Spacings arrive as multiples of the font size: 0.1 at size 40 becomes 4.
  const { fontSize } = style.resolve()
  return style.createRenderStyle().with({
    letterSpacing: style.letterSpacing * fontSize,
    lineHeight: style.lineHeight * fontSize,
    wordWrap: false,
  })
}

/** Line breaking and drawing both measure here, so they always agree. */
export function wordMetricsOf(style: RichTextStyle): WordMetrics {
  const measuring = wordStyleOf(style).with({ strokeThickness: 0, dropShadowDistance: 0 })
  const widthOf = (text: string) => measureText(text, measuring).width
  const { lineHeight, fontProperties } = measureText('Ag', measuring)
  const spaceWidth = widthOf(' ') + style.wordSpacing * style.resolve().fontSize
  return {
    linePitch: lineHeight,
    lineBoxHeight: fontProperties.fontSize,
    spaceWidth,
    widthOf,
    // Counts one space fewer than words: widths of 10, 10 and 10 with a space of 4 give 38. The
    // maximum keeps an empty line at 0.
    measureLine: (texts) =>
      texts.reduce(
        (width, text) => width + widthOf(text),
        Math.max(0, texts.length - 1) * spaceWidth,
      ),
  }
}
