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
  'Cormorant Garamond': 0.4,
  'EB Garamond': 0.42,
  Inter: 0.5,
  'Komika Axis': 0.31,
}
/** Letters of other widths than most, as shares of an average one; in all fonts much the same. */
const WIDTHS: [letters: RegExp, width: number][] = [
  [/[\s'’.,:;!|iljI]/u, 0.57],
  [/[frt1()-]/u, 0.9],
  [/[csz]/u, 1.05],
  [/[mwMW]/u, 1.78],
  [/\p{Lu}/u, 1.35],
]
const USUAL_WIDTH = 1.17
/** Nine of ten lines are at most so much wider than their letters tell. */
const WIDE_LINE = 1.02
const LINE_HEIGHT = 1.2
const STEP = 0.97
/** Letters shrink by no more to keep a line whole. */
const LEAST_FOR_WHOLE_LINES = 0.8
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

/** How many average letters are as wide as a text. */
const lengthOf = (text: string): number =>
  Array.from(text).reduce((sum, letter) => {
    const [, width] = WIDTHS.find(([letters]) => letters.test(letter)) ?? [undefined, USUAL_WIDTH]
    return sum + width
  }, 0)

/** Filled one by one, as they are drawn. */
function linesOf(paragraph: string, lettersPerLine: number): string[] {
  const lines: string[] = []
  for (const word of paragraph.split(' ')) {
    const line = `${lines.at(-1)} ${word}`
    if (lines.length > 0 && lengthOf(line) <= lettersPerLine) lines.splice(-1, 1, line)
    else lines.push(word)
  }
  return lines
}

function lineCountOf({ value, style }: Pick<TextDefinition, 'value' | 'style'>): number {
  const letters = lettersPerLineOf(style) / WIDE_LINE
  return value.split('\n').flatMap((paragraph) => linesOf(paragraph, letters)).length
}

/** How high all lines of a headline are together. */
export function headlineHeightOf(text: Pick<TextDefinition, 'value' | 'style'>): number {
  const { fontSize = 0, lineHeight = LINE_HEIGHT, renderScale = 1 } = text.style
  return lineCountOf(text) * lineHeight * fontSize * renderScale
}

/** Letters of this scale in lines that are as wide as before. */
const scaledTo = (scale: number, style: TextStyle): TextStyle => {
  const { renderScale = 1, wrap } = style
  const width = wrap && (wrap.width * renderScale) / scale
  return { ...style, renderScale: scale, ...(width && { wrap: { width } }) }
}

/** The scale, from this one down, at which all lines of a headline find room. */
export function headlineScaleOf(
  { value, style }: Pick<TextDefinition, 'value' | 'style'>,
  display: Display,
  largest = 1,
): number {
  let scale = largest
  while (headlineHeightOf({ value, style: scaledTo(scale, style) }) > roomIn(display)) scale *= STEP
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
  const { renderScale = 1 } = text.style
  const fitted = headlineScaleOf(earlier, display)
  const wasShrunk = renderScale < 1 && Math.abs(renderScale / fitted - 1) < TOLERANCE
  const scale = headlineScaleOf(text, display, wasShrunk ? 1 : renderScale)
  return scale === renderScale ? text : { ...text, style: scaledTo(scale, text.style) }
}

/** Lines end where their writer ended them, if slightly smaller letters do: no last word drops out. */
export function withWholeLines(text: TextDefinition): TextDefinition {
  const { value, style } = text
  const wanted = value.split('\n').length
  const { renderScale = 1 } = style
  for (let scale = renderScale; scale >= renderScale * LEAST_FOR_WHOLE_LINES; scale *= STEP) {
    const shrunk = scaledTo(scale, style)
    if (lineCountOf({ value, style: shrunk }) > wanted) continue
    return scale === renderScale ? text : { ...text, style: shrunk }
  }
  return text
}

/** As many lines as before, of much the same length: none holds a lone word that had no room above. */
export function withEvenLines(text: TextDefinition): TextDefinition {
  const most = lettersPerLineOf(text.style) / WIDE_LINE
  const { length } = linesOf(text.value, most)
  let letters = lengthOf(text.value) / length
  while (linesOf(text.value, letters).length > length) letters++
  return { ...text, value: linesOf(text.value, letters).join('\n') }
}
