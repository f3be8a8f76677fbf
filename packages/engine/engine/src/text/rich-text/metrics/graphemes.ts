/**
 * Splits text into user-perceived characters and answers small questions about them; one segmenter
 * for the default locale serves every call.
 */
const segmenter = new Intl.Segmenter(undefined, { granularity: 'grapheme' })
/** Text in which no two code units can join. */
const PRINTABLE_ASCII = /^[ -~]*$/

export function segmentGraphemes(text: string): string[] {
  // Skips the segmenter. Control characters lie outside the range, so "\r\n" still comes out as
  // one grapheme.
  if (PRINTABLE_ASCII.test(text)) return text.split('')
  return Array.from(segmenter.segment(text), ({ segment }) => segment)
}

export function isLineBreak(grapheme: string): boolean {
  return grapheme === '\n' || grapheme === '\r' || grapheme === '\r\n'
}

export function isWhiteSpace(text: string): boolean {
  return /^\s+$/.test(text)
}

export function transformCase(text: string, textTransform: string | undefined): string {
  if (textTransform === 'uppercase') return text.toUpperCase()
  return textTransform === 'lowercase' ? text.toLowerCase() : text
}
