import { FILM_WORD } from '../../film-names/film-words.ts'
import type { NamedSpan } from './parts.ts'
import type { TimedSpan } from './points.ts'
import { type Columns, spansIn } from './spans.ts'
import { timesIn } from './times.ts'

/** A line of a message, with the times in it */
export type Line = {
  start: number
  end: number
  text: string
  spans: NamedSpan[]
  /** Where the lines begin that only tell its number */
  numberedAt?: number
}

/** "Video 1: 1:04-1:24, 3:10-3:40", but "1:04-1:24 of video 1, 3:10-3:40 of video 2" */
function filmOf({ start }: TimedSpan, [first]: TimedSpan[], text: string): string | undefined {
  const films = [...text.matchAll(FILM_WORD)]
  const isBehind = films[0] !== undefined && films[0].index > first!.start
  const film = isBehind
    ? films.find(({ index }) => index > start)
    : films.findLast(({ index }) => index < start)
  return film?.[0]
}

/** "2:14 – The goose – 20 sec": how long the clip is to be that begins there */
function lengthBehind({ end }: TimedSpan, next: TimedSpan | undefined, text: string) {
  const [length] = timesIn(text).filter(
    (time) => time.kind === 'length' && time.start >= end && time.end <= (next?.start ?? Infinity),
  )
  return length && !EACH.test(text.slice(length.end)) ? length.ms : undefined
}
const EACH = /^ each\b/i

/** `heading` is the film that the lines above name. */
export function lineOf(text: string, start: number, columns?: Columns, heading?: string): Line {
  const told = spansIn(text, columns)
  const lengths = told.map((span, at) => lengthBehind(span, told[at + 1], text))
  const areMeasured = told.every(({ isPoint }, at) => isPoint && lengths[at])
  const spans = told.map((span, at, all): NamedSpan => {
    const film = filmOf(span, all, text) ?? heading
    const placed = {
      ...span,
      start: span.start + start,
      end: span.end + start,
      ...(areMeasured && { lengthMs: lengths[at] }),
    }
    return film ? { ...placed, film } : placed
  })
  return { start, end: start + text.length, text, spans }
}

export const isWordless = (text: string): boolean => !/\p{L}/u.test(text.replaceAll(FILM_WORD, ''))

/** "1.", "Clip 2:" and "#3" tell nothing of what stands behind them. */
export const NUMBERING = /^[^\p{L}\p{N}]*(?:\p{L}+ )?#?\d{1,3}(?![\d:.,]\d)[^\p{L}\p{N}"“]*/u

/** Whether a line tells a part as those around it do; a mere point stands at its beginning or end. */
export function isRow({ spans, text, start }: Line): boolean {
  const [first] = spans
  if (!first || spans.some(({ isPoint }) => !isPoint)) return first !== undefined
  const [before, behind] = [text.slice(0, first.start - start), text.slice(first.end - start)]
  return spans.length === 1 && [before.replace(NUMBERING, ''), behind].some(isWordless)
}
