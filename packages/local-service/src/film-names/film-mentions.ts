import { type Counted, filmListAt, type Reference } from './film-references.ts'

/** Films that a message names, and where */
export type Mention = Reference & { start: number }

/** Whoever writes more speaks of other things, too. */
const MOST_LETTERS = 600
const WORD = /(?<![\p{L}\p{N}'’])[\p{L}\p{N}#"“]/gu

const ORDINAL = /^(?:first|second|third|last)\b/i

export function mentionsIn(text: string, counted: Counted): Mention[] {
  const mentions: Mention[] = []
  if (text.length > MOST_LETTERS) return mentions
  for (const { index } of text.matchAll(WORD)) {
    const before = mentions.at(-1)
    // "The beach first" names one film.
    const isOrdinal = before && index === before.end + 1 && ORDINAL.test(text.slice(index))
    if (before && (index < before.end || isOrdinal)) continue
    const found = filmListAt(text.slice(index), { ...counted, named: before?.films })
    if (found) mentions.push({ ...found, start: index, end: index + found.end })
  }
  return mentions
}
