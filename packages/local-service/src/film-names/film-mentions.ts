import { type Counted, filmsAt, type Reference } from './film-references.ts'
import { isNumbered } from './film.ts'

/** Numbers may follow each other without a word: "3 1 2". */
const AND = /^(?:,? (?:and|&|\+|or|then) (?:then )?|, ?| (?=\d\b))/i
const THROUGH = /^ ?(?:-|–|to|through) ?(?<digits>\d{1,2})\b(?![:.]\d)/i

/** "Drills 2-4" */
function withRange(text: string, found: Reference, { films, all = films }: Counted): Reference {
  const through = THROUGH.exec(text.slice(found.end))
  const [first, other] = found.films
  const start = all.indexOf(first!)
  const end = all.findLastIndex((film) => through && isNumbered(film, through.groups!.digits!))
  return through && !other && end > start
    ? { ...found, films: all.slice(start, end + 1), end: found.end + through[0].length }
    : found
}

/** Several in a row: "takes 1, 2 and 4", "the beach and then the hotel". */
function filmListAt(text: string, counted: Counted): Reference | undefined {
  const first = filmsAt(text, counted)
  let found = first && withRange(text, first, counted)
  while (found) {
    const { films, end, isCalledFilm, isName, isWholeName } = found
    const [joint] = AND.exec(text.slice(end)) ?? []
    const next = joint && filmsAt(text.slice(end + joint.length), { ...counted, named: films })
    if (!next || next.films.some((film) => films.includes(film))) return found
    found = {
      films: [...films, ...next.films],
      end: end + joint.length + next.end,
      isCalledFilm: isCalledFilm || next.isCalledFilm,
      isName: isName && next.isName,
      isWholeName: isWholeName && next.isWholeName,
    }
  }
  return undefined
}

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
