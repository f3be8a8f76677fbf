/** `spacing` is in font sizes. */
export function measureSpacedText(
  context: CanvasRenderingContext2D,
  text: string,
  spacing: number,
  fontSize: number,
): number {
  // Splits by code point, as the `for...of` in `drawSpacedText` does, so an emoji of two code
  // units counts as one letter in both measuring and drawing.
  const letters = Array.from(text)
  // Measured whole, the text keeps its kerning, just as it is drawn whole when there is no
  // spacing.
  if (spacing === 0 || letters.length <= 1) return context.measureText(text).width
  // Gaps stand between letters only: three letters at spacing 0.1 and size 50 start the sum at 0.1
  // * 50 * 2 = 10.
  const gaps = spacing * fontSize * (letters.length - 1)
  return letters.reduce((sum, letter) => sum + context.measureText(letter).width, gaps)
}

/** `offsetAt` moves each letter up or down by where it stands. */
export function drawSpacedText(
  context: CanvasRenderingContext2D,
  text: string,
  x: number,
  y: number,
  spacing: number,
  fontSize: number,
  mode: 'stroke' | 'fill',
  offsetAt?: (x: number) => number,
): void {
  const draw = mode === 'stroke' ? 'strokeText' : 'fillText'
  if (spacing === 0 && !offsetAt) return context[draw](text, x, y)
  let pen = x
  for (const letter of text) {
    // The pen is the letter's left edge, so the context must be set to left alignment.
    context[draw](letter, pen, y + (offsetAt?.(pen) ?? 0))
    pen += context.measureText(letter).width + spacing * fontSize
  }
}

export function applyTextTransform(text: string, transform: string | undefined): string {
  if (transform === 'uppercase') return text.toUpperCase()
  return transform === 'lowercase' ? text.toLowerCase() : text
}

/** A word wider than the line stands alone. */
export function wrapCanvasWords(
  measure: (text: string) => number,
  text: string,
  maxWidth: number,
): string[] {
  const lines: string[] = []
  for (const word of text.match(/\S+/g) ?? []) {
    // Before the first line this reads "undefined …"; the length check below keeps it from being
    // measured or stored.
    const joined = `${lines.at(-1)} ${word}`
    if (lines.length > 0 && measure(joined) <= maxWidth) lines[lines.length - 1] = joined
    else lines.push(word)
  }
  return lines
}
