import type { TextDefinition } from './text-definition.ts'
import type { TextStyle } from './text-style.ts'

/** The clips that hold headlines; the second one is that of a clip which was made without. */
export const HEADLINE_REFS = [
  { layerId: 'texts', clipId: 'g_txt_hook' },
  { layerId: 'hook-title', clipId: 'hook' },
] as const

/** The lines of a headline are together as high at most; more would hide the speaker's eyes. */
const roomIn = ({ width, height }: Display): number => Math.min(height, width) / 4

/** The widths of letters and blanks, on average, in em. */
const LETTER_WIDTH = 0.56
const NARROW_LETTERS: Record<string, number> = {
  Anton: 0.42,
  Barlow: 0.45,
  'Caveat Brush': 0.36,
  'Cormorant Garamond': 0.37,
  'EB Garamond': 0.42,
  Inter: 0.5,
}
/** Nine of ten lines are at most so much wider than an average one of as many letters. */
const WIDE_LINE = 1.08
const LINE_HEIGHT = 1.2
const STEP = 0.97
/** Fitted scales differ by a step where the same headline is drawn at another size. */
const TOLERANCE = 0.04

type Display = { width: number; height: number }

/** About how many letters stand side by side. */
export function lettersPerLineOf({
  fontFamily = '',
  fontSize = 0,
  wrap,
}: Pick<TextStyle, 'fontFamily' | 'fontSize' | 'wrap'>): number {
  const letterWidth = NARROW_LETTERS[[fontFamily].flat()[0]!] ?? LETTER_WIDTH
  return (wrap?.width ?? Infinity) / (letterWidth * fontSize)
}

function lineCountOf(paragraph: string, lettersPerLine: number): number {
  let [lines, length] = [1, -1]
  for (const word of paragraph.split(' ')) {
    length += 1 + word.length
    if (length <= lettersPerLine || length === word.length) continue
    lines++
    length = word.length
  }
  return lines
}

/** The scale, from this one down, at which all lines of a headline find room. */
export function headlineScaleOf(
  { value, style }: Pick<TextDefinition, 'value' | 'style'>,
  display: Display,
  largest = 1,
): number {
  const { fontSize = 0, lineHeight = LINE_HEIGHT, renderScale = 1 } = style
  // Lines stay as wide as they are, whatever the scale of their letters.
  const lettersAtOne = (lettersPerLineOf(style) * renderScale) / WIDE_LINE
  const heightAt = (scale: number): number => {
    const lines = value.split('\n').map((paragraph) => lineCountOf(paragraph, lettersAtOne / scale))
    return lines.reduce((sum, count) => sum + count) * lineHeight * fontSize * scale
  }
  let scale = largest
  while (heightAt(scale) > roomIn(display)) scale *= STEP
  return scale
}

/**
 * The same headline in letters that are small enough for all of it, its lines as wide as before.
 * Those that were shrunk for an earlier, longer text grow again; a size that its owner chose is
 * only ever reduced.
 */
export function fittedHeadline(
  text: TextDefinition,
  display: Display,
  earlier: TextDefinition = text,
): TextDefinition {
  const { renderScale = 1, wrap } = text.style
  const fitted = headlineScaleOf(earlier, display)
  const wasShrunk = renderScale < 1 && Math.abs(renderScale / fitted - 1) < TOLERANCE
  const scale = headlineScaleOf(text, display, wasShrunk ? 1 : renderScale)
  if (scale === renderScale) return text
  const width = wrap && (wrap.width * renderScale) / scale
  return {
    ...text,
    style: { ...text.style, renderScale: scale, ...(width && { wrap: { width } }) },
  }
}
