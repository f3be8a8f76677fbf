import { wordsWithTagsIn } from '../../english/grammar.ts'
import { FILM_WORD, filmWordsIn } from '../../film-names/film-words.ts'
import { type Columns, END, pointAt, type Span, spansIn, type TimedSpan } from './spans.ts'
import { SECOND, timesIn } from './times.ts'

/** A part of a film that somebody points at. */
export type Part = Span & {
  /** What stands beside it */
  name?: string
  /** The film that it is a part of, by its word, where one is named beside it */
  film?: string
  /** A clip is to be found in it, and begins and ends there. */
  isWithin?: true
  /** What stands beside it wants it left out, whatever becomes of the others. */
  isOut?: true
  /** Nobody has told how long it lasts. */
  isOfAnyLength?: true
}

/** Parts that stand together in a text: all of them are wanted, or none. */
export type PartList = { start: number; end: number; parts: Part[] }

type FilmedSpan = TimedSpan & Pick<Part, 'film'>

type Line = {
  start: number
  end: number
  text: string
  spans: FilmedSpan[]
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

/** `heading` is the film that the lines above name. */
function lineOf(text: string, start: number, columns?: Columns, heading?: string): Line {
  const spans = spansIn(text, columns).map((span, _, all): FilmedSpan => {
    const film = filmOf(span, all, text) ?? heading
    const placed = { ...span, start: span.start + start, end: span.end + start }
    return film ? { ...placed, film } : placed
  })
  return { start, end: start + text.length, text, spans }
}

const isNear = (one: number, other: number): boolean => Math.abs(one - other) <= SECOND
const lengthOf = ([from, to]: number[]): number => Math.abs(to! - from!)

/** Which columns of a table tell nothing new: how long a part lasts, or where it comes in another film. */
function repeatedIn(rows: number[][]): number[] {
  const isLength = (at: number): boolean =>
    rows.every((row) => isNear(lengthOf(row.toSpliced(at, 1)), row[at]!))
  const isCopy = (row: number[]): boolean => isNear(lengthOf(row), lengthOf(row.slice(2)))
  const { length } = rows[0]!
  if (length === 3) return [2, 0, 1].filter(isLength).slice(0, 1)
  return length === 4 && rows.every(isCopy) ? [2, 3] : []
}

/** How the times of a table stand, where all of its lines have as many. */
function columnsOf(lines: string[]): Columns | undefined {
  const rows = lines
    .map((line) => timesIn(line).flatMap(({ ms, kind }) => (kind === 'clock' ? ms : [])))
    .filter(({ length }) => length > 0)
  const [{ length: count } = []] = rows
  if (!count || rows.length < 2 || rows.some(({ length }) => length !== count)) return undefined
  const repeated = repeatedIn(rows)
  return { count, repeated, isPair: count - repeated.length === 2 }
}

const isWordless = (text: string): boolean => !/\p{L}/u.test(text.replaceAll(FILM_WORD, ''))

/** "1.", "Clip 2:" and "#3" tell nothing of what stands behind them. */
const NUMBERING = /^[^\p{L}\p{N}]*(?:\p{L}+ )?#?\d{1,3}(?![\d:.,]\d)[^\p{L}\p{N}"“]*/u

/** Whether a line tells a part as those around it do; a mere point stands at its beginning or end. */
function isRow({ spans, text, start }: Line): boolean {
  const [first] = spans
  if (!first || spans.some(({ isPoint }) => !isPoint)) return first !== undefined
  const [before, behind] = [text.slice(0, first.start - start), text.slice(first.end - start)]
  return spans.length === 1 && [before.replace(NUMBERING, ''), behind].some(isWordless)
}

/** As long as a clip that nobody has told the length of */
const USUAL_MS = 30 * SECOND

type NamedSpan = FilmedSpan & { name?: string }

/** Where only beginnings are told, one at 0:00 opens the first of several chapters. */
function partsOf(spans: NamedSpan[]): Part[] {
  const areChapters = spans.every(({ isPoint, from }, at) => isPoint && (at > 0 || from.ms === 0))
  return spans.map(({ from, to, isPoint, name, film }, at): Part => {
    const next = spans[at + 1]?.from
    const own = { from, name, ...(film && { film }) }
    if (!isPoint) return { ...own, to }
    if (areChapters) return { ...own, to: next ?? END, isWithin: true }
    const endMs = from.ms + USUAL_MS
    const isNear = next && next.ms > from.ms && next.ms < endMs
    return { ...own, to: isNear ? next : pointAt(endMs), isOfAnyLength: true }
  })
}

const LABELS = /\b(?:in|out|start|end|from|to|tc|timecode|duration|length|clip)\b/gi

const EDGE_SIGNS = /^[^\p{L}\p{N}"“]+|[\s,:;|/([–—-]+$/gu

/** What a row says beside its times */
function nameIn({ text }: Line): string | undefined {
  const told = [...spansIn(text), ...timesIn(text)]
  const words = told.reduce(
    (left, { start, end }) => left.slice(0, start) + '\t'.repeat(end - start) + left.slice(end),
    text.replaceAll(FILM_WORD, (film) => '\t'.repeat(film.length)),
  )
  const own = words.replace(NUMBERING, (mark) => (mark.includes('\t') ? mark : ''))
  return own
    .split(/[\t|;]/)
    .map((cell) => cell.replaceAll(EDGE_SIGNS, ''))
    .find((cell) => !isWordless(cell.replaceAll(LABELS, '')))
}

/** Between the parts of one sentence */
const JOINT =
  /^[\s,;|/&+)(]*(?:(?:and|plus|then|und|y|et|e)\b[\s(]*)?(?:(?:\p{L}+ )?#?\d{1,2}[.):]\s*)?(?:(?:from|at|von|ab|de|desde|da|dal|dalle)\s)?$/iu

const MOST_WORDS = 6
/** They tell of each part by itself what becomes of it. */
const ORDERING =
  /\b(?:show|keep|use|take|cut|skip|leave|add|drop|delete|remove|put|make|not|but|then)\b/i
const BEING = /\b(?:there )?(?:is|are|was|were)\b/gi

/** "The intro (0:00-0:48) and the outro (38:10-end)": with no more than a name between them, parts are one list. */
function isName(between: string): boolean {
  const name = between.replaceAll(BEING, '')
  return (
    /,|&|\/|\band\b/.test(name) &&
    !/[.!?]/.test(name) &&
    !ORDERING.test(name) &&
    (name.match(/\p{L}+/gu) ?? []).length <= MOST_WORDS &&
    !wordsWithTagsIn(name).some((word) => word.is('Verb'))
  )
}

/** "0:00 Intro, 1:04 The wasps, 3:10 The dog" */
function chaptersOfLine({ spans, text, start, end }: Line): PartList[] {
  const areChapters =
    spans.length > 2 &&
    spans.every(({ isPoint, from }, at) =>
      at === 0 ? isPoint && from.ms === 0 : isPoint && from.ms > spans[at - 1]!.from.ms,
    )
  if (!areChapters) return []
  const named = spans.map((span, at) => {
    const next = spans[at + 1]?.start ?? end
    return { ...span, name: text.slice(span.end - start, next - start).replaceAll(EDGE_SIGNS, '') }
  })
  return [{ start: spans[0]!.start, end, parts: partsOf(named) }]
}

const FILM_BEFORE = new RegExp(String.raw`${FILM_WORD.source}["\s:,()–-]*$`)
const FILM_BEHIND = new RegExp(String.raw`^[\s,(]*(?:of |from |in )?${FILM_WORD.source}\)?`)

/** The lists of a line that stands by itself: parts with nothing between them but commas or "and" */
function listsOfLine(line: Line): PartList[] {
  const chapters = chaptersOfLine(line)
  if (chapters.length > 0) return chapters
  const { spans, text, start } = line
  const runs: TimedSpan[][] = []
  for (const span of spans) {
    const last = runs.at(-1)?.at(-1)
    const between = last && text.slice(last.end - start, span.start - start)
    if (between !== undefined && (JOINT.test(between) || isName(between))) runs.at(-1)!.push(span)
    else runs.push([span])
  }
  return runs
    .filter((run) => run.length > 1 || !run[0]!.isPoint)
    .map((run) => {
      const [from, to] = [run[0]!.start, run.at(-1)!.end]
      const before = FILM_BEFORE.exec(text.slice(0, from - start))?.[0] ?? ''
      const behind = FILM_BEHIND.exec(text.slice(to - start))?.[0] ?? ''
      return { start: from - before.length, end: to + behind.length, parts: partsOf(run) }
    })
}

/** "Name, In, Out" above the rows of a table has as many cells as these, or one for their numbers. */
function isHead(line: Line | undefined, row: Line): boolean {
  if (!line || line.spans.length > 0) return false
  const countOf = (text: string, sign: RegExp): number => text.match(sign)?.length ?? 0
  return [/[\t|]/g, /[;,]/g].some((sign, at) => {
    const [head, own] = [countOf(line.text, sign), countOf(row.text, sign)]
    return own > 0 && head >= own && head <= own + (at === 0 ? 1 : 0)
  })
}

/** Behind these, the line above a part is no name of it. */
const CLOSED = /[:,.!?]\s*$/

/** Rows of a table: they follow each other, or each has its name in the line above it, or below. */
function tableOf(lines: Line[], rows: number[], isApart: boolean): PartList {
  const [first, last] = [rows[0]!, rows.at(-1)!]
  const above = lines[first - 1]
  const isAbove = isApart && above !== undefined && !CLOSED.test(above.text)
  const isBelow = isApart && !isAbove
  const nameOf = (at: number): string | undefined =>
    isApart ? lines[isAbove ? at - 1 : at + 1]?.text.trim() : nameIn(lines[at]!)
  const spans = rows.flatMap((at) =>
    lines[at]!.spans.map((span) => ({ ...span, name: nameOf(at) })),
  )
  const opening = isAbove || isHead(above, lines[first]!) ? above! : lines[first]!
  const closing = (isBelow && lines[last + 1]) || lines[last]!
  return {
    start: opening.numberedAt ?? opening.start,
    end: closing.end,
    parts: partsOf(spans),
  }
}

/** A number or a rule between the rows of a table tells nothing. */
const isBare = ({ text, spans }: Line): boolean => spans.length === 0 && isWordless(text)
const isOnlyTimes = (line?: Line): boolean =>
  line !== undefined && isRow(line) && nameIn(line) === undefined

const LINE = /[^⏎\n]*[^⏎\s][^⏎\n]*/g

/** All parts of a film that a text tells by their times, as they stand together. */
export function partListsIn(text: string): PartList[] {
  const found = [...text.matchAll(LINE)]
  const columns = columnsOf(found.map(([line]) => line))
  let heading: string | undefined
  const lines = found
    .map(({ 0: line, index }) => {
      if (timesIn(line).length === 0) heading = filmWordsIn(line)[0] ?? heading
      return lineOf(line, index, columns, heading)
    })
    .map((line, at, all): Line => {
      const before = all.slice(0, at).findLastIndex((each) => !isBare(each)) + 1
      return before < at ? { ...line, numberedAt: all[before]!.start } : line
    })
    .filter((line) => !isBare(line))
  const lists: PartList[] = []
  for (let at = 0; at < lines.length;) {
    const isApart = isOnlyTimes(lines[at]) && !isRow(lines[at + 1] ?? lines[at]!)
    const rows = [at]
    const step = isApart ? 2 : 1
    while (isApart ? isOnlyTimes(lines[rows.at(-1)! + step]) : isNextRow(lines, rows.at(-1)!))
      rows.push(rows.at(-1)! + step)
    const { text: line, start, spans } = lines[at]!
    if (rows.length > 1) lists.push(tableOf(lines, rows, isApart))
    else lists.push(...listsOfLine(lineOf(line, start, undefined, spans[0]?.film)))
    at = rows.at(-1)! + 1
  }
  return lists
}

const isNextRow = (lines: Line[], at: number): boolean =>
  isRow(lines[at]!) && lines[at + 1] !== undefined && isRow(lines[at + 1]!)
