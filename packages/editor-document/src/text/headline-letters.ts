import type { TextDefinition } from './text-definition.ts'

/** The clips that hold headlines; the second one is that of a clip which was made without. */
export const HEADLINE_REFS = [
  { layerId: 'texts', clipId: 'g_txt_hook' },
  { layerId: 'hook-title', clipId: 'hook' },
] as const

/** The lines of a headline are together as high at most: a share of the display's height. */
const ROOM = 0.25
/** In em, of any font, with what line breaks leave empty. */
const LETTER_WIDTH = 0.6
const LINE_HEIGHT = 1.2
const STEP = 0.97
/** Fitted scales differ by a step where the same headline is drawn at another size. */
const TOLERANCE = 0.04

type Display = { height: number }

/** The scale, from this one down, at which all lines of a headline find room. */
export function headlineScaleOf(
  { value, style }: Pick<TextDefinition, 'value' | 'style'>,
  display: Display,
  largest = 1,
): number {
  const { fontSize = 0, lineHeight = LINE_HEIGHT, wrap, renderScale = 1 } = style
  const lineWidth = wrap ? wrap.width * renderScale : Infinity
  const paragraphs = value.split('\n')
  const heightAt = (scale: number): number => {
    const size = fontSize * scale
    const linesOf = ({ length }: string) => Math.ceil((length * LETTER_WIDTH * size) / lineWidth)
    const lines = paragraphs.reduce((sum, text) => sum + Math.max(1, linesOf(text)), 0)
    return lines * lineHeight * size
  }
  let scale = largest
  while (heightAt(scale) > ROOM * display.height) scale *= STEP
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
