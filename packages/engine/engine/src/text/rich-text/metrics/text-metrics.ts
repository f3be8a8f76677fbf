import type { TextStyle } from '../../../scene-graph/index.ts'
import { fontSizeOf } from '../style/rich-text-style.ts'
import { emExtentsOf } from './em-extents.ts'
import { segmentGraphemes } from './graphemes.ts'

/** Capitals with accents, a bar and a descender: together they span the height of a font. */
const FONT_HEIGHT_SAMPLE = '|ÉqÅM'

export type FontProperties = { ascent: number; descent: number; fontSize: number }

export type TextMeasure = {
  /** With the stroke and the distance of the shadow. */
  width: number
  height: number
  lineHeight: number
  /** The advance of the text alone. */
  maxLineWidth: number
  /** From the top of the measured box. */
  baseline: number
  fontProperties: FontProperties
}

/** Measures one line. All lengths of the style count as pixels, whatever its render scale. */
export function measureText(text: string, style: TextStyle): TextMeasure {
  const fontProperties = fontPropertiesOf(style)
  const stroke = style.strokeThickness
  const shadow = style.dropShadow ? style.dropShadowDistance : 0
  const pitch = style.lineHeight || fontProperties.fontSize + stroke
  const lineHeight = pitch + style.leading
  const maxLineWidth = textWidthOf(text, style, style.letterSpacing)
  return {
    width: maxLineWidth + stroke + shadow,
    height: Math.max(pitch, fontProperties.fontSize + 2 * stroke) + style.leading + shadow,
    lineHeight,
    maxLineWidth,
    baseline:
      stroke / 2 + fontProperties.ascent + Math.max(0, (lineHeight - fontProperties.fontSize) / 2),
    fontProperties,
  }
}

/** The height of a line and of its glyphs' boxes, which strokes and shadows do not change. */
export function lineMeasureOf(style: TextStyle): { linePitch: number; metricHeight: number } {
  const { fontSize } = fontPropertiesOf(style)
  const pitch = style.lineHeight || fontSize
  return {
    linePitch: pitch + style.leading,
    metricHeight: Math.max(pitch, fontSize) + style.leading,
  }
}

function fontPropertiesOf(style: TextStyle): FontProperties {
  const size = fontSizeOf(style)
  const { ascent, descent } = emExtentsOf(FONT_HEIGHT_SAMPLE, style)
  if (ascent + descent <= 0) return { ascent: size, descent: 0, fontSize: size }
  return { ascent: ascent * size, descent: descent * size, fontSize: (ascent + descent) * size }
}

/** Letter spacing counts between the graphemes, not after the last. */
export function textWidthOf(text: string, style: TextStyle, letterSpacingPx = 0): number {
  if (text === '') return 0
  const spacing = letterSpacingPx && (segmentGraphemes(text).length - 1) * letterSpacingPx
  return emExtentsOf(text, style).width * fontSizeOf(style) + spacing
}

/**
 * Where each grapheme stands in a kerned word. Kerning shortens the advance of the grapheme before,
 * so a prefix tells where its last grapheme ends, not where the next one starts.
 */
export function graphemeAdvances(
  graphemes: readonly string[],
  style: TextStyle,
): { left: number; advance: number }[] {
  let prefix = ''
  return graphemes.map((grapheme) => {
    prefix += grapheme
    const advance = textWidthOf(grapheme, style)
    return { left: textWidthOf(prefix, style) - advance, advance }
  })
}

/** How far the ink of a text reaches beyond its advance and the height of its font. */
export function textureOvershootOf(text: string, style: TextStyle): number {
  const ink = emExtentsOf(text, style)
  const font = emExtentsOf(FONT_HEIGHT_SAMPLE, style)
  const reach = [
    ink.left,
    ink.right - ink.width,
    ink.ascent - font.ascent,
    ink.descent - font.descent,
  ]
  return Math.max(0, ...reach) * fontSizeOf(style)
}
