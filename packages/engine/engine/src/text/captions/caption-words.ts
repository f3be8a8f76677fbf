import {
  buildGlyphColumns,
  canvasPaddingOf,
  gradientShareOf,
  layoutGlyphColumns,
  type RichTextStyle,
  type RichTextStyleOptions,
  shadowStrengthOf,
  stackShadowPasses,
  TextPiece,
  UnitGroup,
} from '../rich-text/index.ts'
import { wordMetricsOf, wordStyleOf } from './word-metrics.ts'

export type ContainerSize = { width: number; height: number }
export type CaptionUnits = { lines: UnitGroup[]; words: TextPiece[]; linePitch: number }

/** A word's style before its gradient was turned into what a canvas paints. */
const namedStyles = new WeakMap<TextPiece, RichTextStyle>()

/** Sets lines of words, each word about its centre, in the middle of the container if there is one. */
export function layOutCaption(
  texts: readonly (readonly string[])[],
  style: RichTextStyle,
  container: ContainerSize | undefined,
  charSplit: boolean,
): CaptionUnits {
  const { linePitch, lineBoxHeight, spaceWidth, widthOf, measureLine } = wordMetricsOf(style)
  const wordStyle = wordStyleOf(style)
  const widest = Math.max(0, ...texts.map((line) => measureLine(line)))
  const height = (texts.length - 1) * linePitch + lineBoxHeight
  const left = container ? (container.width - widest) / 2 : 0
  const top = container ? (container.height - height) / 2 : 0
  const share = style.align === 'center' ? 0.5 : style.align === 'right' ? 1 : 0

  const words: TextPiece[] = []
  const lines = texts.map((lineTexts, row) => {
    const line = new UnitGroup()
    line.position.set(left, top + row * linePitch)
    let x = (widest - measureLine(lineTexts)) * share
    for (const text of lineTexts) {
      const word = line.addChild(new TextPiece(charSplit ? '' : text, wordStyle.clone()))
      word.metricWidth = widthOf(text)
      word.metricHeight = lineBoxHeight
      word.anchor.set(0.5)
      word.position.set(x + word.metricWidth / 2, lineBoxHeight / 2)
      if (charSplit) buildGlyphColumns(word, text)
      fitWordToStyle(word, style)
      words.push(word)
      x += word.metricWidth + spaceWidth
    }
    return line
  })
  return { lines, words, linePitch }
}

/** The word keeps its place and its measured box, whatever the new style takes. */
export function restyleWord(
  word: TextPiece,
  values: RichTextStyleOptions,
  caption: RichTextStyle,
): void {
  word.style = (namedStyles.get(word) ?? word.style).with(values)
  namedStyles.delete(word)
  layoutGlyphColumns(word)
  fitWordToStyle(word, caption)
}

function fitWordToStyle(word: TextPiece, caption: RichTextStyle): void {
  const { style, glyphLayer } = word
  if (!glyphLayer && style.fillGradientShape === 'linear') {
    const box = { x: 0, y: 0, width: word.metricWidth!, height: word.metricHeight! }
    namedStyles.set(word, style)
    word.style = style.with(gradientShareOf(style, box, box))
  }
  // A shadow widens a canvas to the right and below, which would push the glyphs off their box.
  word.pivot.set(style.dropShadow ? -style.dropShadowDistance / 2 : 0)
  for (const layers of glyphLayer?.columns ?? [[word]]) {
    for (const piece of layers) piece.style.padding = canvasPaddingOf(piece)
    stackShadowPasses(layers[0]!, shadowStrengthOf(word, caption))
  }
}
