import { captionPages } from './caption-pages.ts'
import type { SpokenWord } from './spoken-words.ts'

export type CaptionRow = readonly SpokenWord[]

export const captionRowsOf = (words: readonly SpokenWord[]): CaptionRow[] =>
  captionPages(words, { maxWords: 8, maxGapSecs: 0.6 })

export const captionRowText = (row: CaptionRow): string => row.map(({ text }) => text).join(' ')

export const captionRowKey = (row: CaptionRow): string => String(row[0]!.start)

/** `typed` holds the corrections by the keys of their rows. */
export const applyCaptionTexts = (
  rows: readonly CaptionRow[],
  typed: Readonly<Record<string, string>>,
): SpokenWord[] =>
  rows.flatMap((row) => {
    const text = typed[captionRowKey(row)]
    return text === undefined ? row : retimeRowText(row, text)
  })

/** Gives a typed correction the times of the words that it replaces. */
export function retimeRowText(row: CaptionRow, typed: string): SpokenWord[] {
  const texts = typed.match(/\S+/g) ?? []
  if (texts.length === row.length)
    return row.map((word, index) => ({ ...word, text: texts[index]! }))
  const { start } = row[0]!
  const span = row.at(-1)!.end - start
  const letterCount = texts.join('').length
  const timeAfter = (letters: number) => start + (span * letters) / letterCount
  let written = 0
  return texts.map((text) => {
    written += text.length
    return { text, start: timeAfter(written - text.length), end: timeAfter(written) }
  })
}
