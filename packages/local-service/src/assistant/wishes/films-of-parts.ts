import { filmsAt } from '../../film-names/film-references.ts'
import { filmWordOf } from '../../film-names/film-words.ts'
import { type Film } from '../../film-names/film.ts'
import { timesIn } from '../../requests/index.ts'

/** Where a film may be named beside times: at the beginning of a line or a cell, or behind "of" */
const OPENING =
  /(?:^|[\n,;|\t(])[^\S\n]*(?:(?:of|from|in)\b[^\S\n]*)?|\b(?:of|from|in)\b[^\S\n]*/gimu
const OF = /\b(?:of|from|in)\s*$/i
const BEFORE_TIME = /^["”]?[\s:)|,–-]*(?:from |at )?\d+[:.'h]\d/i
const BEHIND_TIME = /^["”)]?[^\S\n,;]*[(|\t]?[^\S\n]*$/

/** "Video 1: 1:04-1:24", "3:10-3:40 of the second one": with one word for each film that has a part of its own. */
export function withFilmsOfParts(text: string, films: Film[]): string {
  const times = timesIn(text).filter(({ kind }) => kind === 'clock')
  if (films.length < 2 || times.length === 0) return text
  let [spelt, at] = ['', 0]
  for (const { 0: opening, index } of text.matchAll(OPENING)) {
    const start = index + opening.length
    const next = times.find((time) => time.start >= start)
    const words = text.slice(start, next?.start).replace(/[\s:,(–-]+$/, '')
    const found = start < at ? undefined : filmsAt(words, { films })
    const [film, other] = found?.films ?? []
    if (!found || !film || other) continue
    const isOf = OF.test(opening)
    const isCalled = found.isCalledFilm || found.isWholeName || isOf
    const end = start + found.end
    const isBeside =
      BEFORE_TIME.test(text.slice(end)) ||
      times.some((time) => time.end <= index && BEHIND_TIME.test(text.slice(time.end, index)))
    if (!isCalled || !isBeside) continue
    spelt += text.slice(at, start) + filmWordOf(film.mediaId)
    at = end
  }
  return spelt + text.slice(at)
}
