import { Container } from '../../../scene-graph/index.ts'
import { segmentGraphemes } from '../metrics/graphemes.ts'
import { graphemeAdvances } from '../metrics/text-metrics.ts'
import { TRANSPARENT_PAINT } from '../style/fill-tint.ts'
import { gradientShareOf } from '../style/gradient-projection.ts'
import { type GlyphColumnLayer, TextPiece } from './text-piece.ts'

/**
 * Gives a word, whose own text the caller has emptied, one piece for each grapheme. With a stroke
 * or a shadow a second layer of fills lies above, so that no stroke covers a neighbour.
 */
export function buildGlyphColumns(word: TextPiece, text: string): GlyphColumnLayer {
  const layerCount = word.style.strokeThickness > 0 || word.style.dropShadow ? 2 : 1
  const layers = Array.from({ length: layerCount }, () => word.addChild(new Container()))
  const columns = segmentGraphemes(text).map((grapheme) =>
    layers.map((layer) => {
      const part = layer.addChild(new TextPiece(grapheme, word.style))
      part.anchor.set(0.5)
      return part
    }),
  )
  word.glyphLayer = { text, columns }
  layoutGlyphColumns(word)
  return word.glyphLayer
}

/** Places the columns about the word's centre and gives them the word's present style. */
export function layoutGlyphColumns(word: TextPiece): void {
  if (!word.glyphLayer) return
  const { text, columns } = word.glyphLayer
  const { style } = word
  const places = graphemeAdvances(segmentGraphemes(text), style).map(
    ({ left, advance }, index) => ({
      left: left + index * style.letterSpacing,
      advance,
    }),
  )
  const last = places.at(-1)
  if (!last) return
  const [width, height] = [last.left + last.advance, word.metricHeight ?? 0]
  const wordBox = { x: -width / 2, y: -height / 2, width, height }
  const layerValues = [{}, { stroke: TRANSPARENT_PAINT, dropShadowAlpha: 0 }]

  places.forEach(({ left, advance }, index) => {
    const box = { ...wordBox, x: wordBox.x + left, width: advance }
    const share = gradientShareOf(style, box, wordBox)
    columns[index]!.forEach((part, layer) => {
      part.position.set(box.x + advance / 2, 0)
      part.style = style.with({ wordWrap: false, ...layerValues[layer], ...share })
      part.metricWidth = advance
      part.metricHeight = height
    })
  })
}
