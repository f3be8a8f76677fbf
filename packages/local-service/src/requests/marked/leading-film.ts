import type { MarkedPassage } from '@kavrix/request-reader'

import { FILM_WORD } from '../../film-names/film-words.ts'

const LEADING = new RegExp(String.raw`^\W*about (${FILM_WORD.source})`)

/** "From the interview: 2 clips about money" are about money, and only there. */
export function withLeadingFilm(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const [, film] = LEADING.exec(text) ?? []
  if (!film || passages.some((each) => each.text.includes(film))) return passages
  return passages.map((each) =>
    each.mark === 'wanted' ? { ...each, text: `${each.text} of ${film}` } : each,
  )
}
