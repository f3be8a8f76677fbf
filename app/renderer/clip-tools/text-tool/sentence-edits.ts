/** By the index of a word. An empty fix hides its word. */
export type SentenceEdits = {
  wordCuts: Record<number, boolean>
  wordFixes: Record<number, string>
}

export type WordRange = { start: number; end: number }
export type Token = { index: number; text: string; isCut: boolean; isFixed: boolean }
export type Paragraph = { key: string; at: string; tokens: Token[] }
export type CutState = 'none' | 'some' | 'all'

/** The words as they are written now, numbered through all paragraphs. */
export function toParagraphTokens(
  sentences: readonly { at: string; text: string }[],
  { wordCuts, wordFixes }: SentenceEdits,
): Paragraph[] {
  let count = 0
  return sentences.map(({ at, text }, position) => ({
    key: `p${position}`,
    at,
    tokens: (text.match(/\S+/g) ?? []).map((word) => {
      const index = count++
      const isCut = wordCuts[index] ?? false
      return { index, text: wordFixes[index] ?? word, isCut, isFixed: index in wordFixes }
    }),
  }))
}

export const isInRange = (index: number, range: WordRange | null): boolean =>
  range !== null && range.start <= index && index <= range.end

export function cutStateOf(tokens: readonly Token[]): CutState {
  if (!tokens.some(({ isCut }) => isCut)) return 'none'
  return tokens.every(({ isCut }) => isCut) ? 'all' : 'some'
}

export function withCut(edits: SentenceEdits, tokens: readonly Token[], isCut: boolean) {
  const cuts = Object.fromEntries(tokens.map(({ index }) => [index, isCut]))
  return { ...edits, wordCuts: { ...edits.wordCuts, ...cuts } }
}

/** The first word takes the whole text. */
export function withFix(edits: SentenceEdits, tokens: readonly Token[], text: string) {
  const fixes = tokens.map(({ index }, position) => [index, position === 0 ? text.trim() : ''])
  return { ...edits, wordFixes: { ...edits.wordFixes, ...Object.fromEntries(fixes) } }
}
