/** A word or a stretch of white space. */
export type FlowToken = {
  isWord: boolean
  /** How far it moves the pen. */
  width: number
}

/** Breaks only before words, so white space stays behind and a long word overflows its line. */
export function breakLines<Token extends FlowToken>(
  tokens: readonly Token[],
  wrapWidth: number,
): Token[][] {
  const lines: Token[][] = [[]]
  let width = 0
  let hasWord = false
  for (const token of tokens) {
    if (token.isWord && hasWord && width + token.width > wrapWidth) {
      lines.push([])
      width = 0
    }
    lines.at(-1)!.push(token)
    width += token.width
    hasWord ||= token.isWord
  }
  return lines
}

export function withoutTrailingSpace<Token extends FlowToken>(line: readonly Token[]): Token[] {
  return line.slice(0, line.findLastIndex((token) => token.isWord) + 1)
}

export function penAfter(tokens: readonly FlowToken[]): number {
  return tokens.reduce((pen, token) => pen + token.width, 0)
}

/** The width in which lines are aligned. */
export function blockWidthOf(lineWidths: readonly number[], wrapWidth: number): number {
  return lineWidths.reduce(
    (most, width) => Math.max(most, width),
    wrapWidth < Infinity ? wrapWidth : 0,
  )
}

export function alignOffset(
  align: string | undefined,
  lineWidth: number,
  blockWidth: number,
): number {
  if (align === 'center') return (blockWidth - lineWidth) / 2
  return align === 'right' ? blockWidth - lineWidth : 0
}

/** Neighbours with the same key, in order. */
export function stretchesOf<T>(items: readonly T[], keyOf: (item: T) => unknown): [T, ...T[]][] {
  const stretches: [T, ...T[]][] = []
  let openKey: unknown
  for (const item of items) {
    const key = keyOf(item)
    if (stretches.length > 0 && key === openKey) stretches.at(-1)!.push(item)
    else stretches.push([item])
    openKey = key
  }
  return stretches
}
