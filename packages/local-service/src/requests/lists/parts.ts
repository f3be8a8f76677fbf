import { END, pointAt, type Span, type TimedSpan, USUAL_MS } from './points.ts'

/** A part of a film that somebody points at. */
export type Part = Span & {
  /** Where its times stand in the text */
  start: number
  end: number
  /** What stands beside it */
  name?: string
  /** The film that it is a part of, by its word, where one is named beside it */
  film?: string
  /** A clip is to be found in it, and begins and ends there. */
  isWithin?: true
  /** What stands beside it wants it left out, whatever becomes of the others. */
  isOut?: boolean
  /** How many clips it gives, where that is told of each part; none where it goes on in the one before it */
  count?: number
  /** What it is called, where it has no times: "the first half" */
  words?: string
  /** Nobody has told how long it lasts. */
  isOfAnyLength?: true
}

/** Parts that stand together in a text: all of them are wanted, or none. */
export type PartList = { start: number; end: number; parts: Part[] }

/** A span with what stands beside it */
export type NamedSpan = TimedSpan & {
  /** How long it lasts that begins there */
  lengthMs?: number
} & Pick<Part, 'film' | 'name' | 'count'>

/** Where only beginnings are told, one at 0:00 opens the first of several chapters. */
export function partsOf(spans: NamedSpan[]): Part[] {
  const areChapters = spans.every(({ isPoint, from }, at) => isPoint && (at > 0 || from.ms === 0))
  return spans.map(({ lengthMs, from, to, isPoint, name, film, count, start, end }, at): Part => {
    const next = spans[at + 1]?.from
    const own = { from, name, count, start, end, ...(film && { film }) }
    if (!isPoint) return { ...own, to }
    if (areChapters) return { ...own, to: next ?? END, isWithin: true }
    const endMs = from.ms + (lengthMs ?? USUAL_MS)
    const isNear = next && next.ms > from.ms && next.ms < endMs
    return { ...own, to: isNear ? next : pointAt(endMs), ...(!lengthMs && { isOfAnyLength: true }) }
  })
}
