import { type Columns, END, pointAt, type Span, spansIn, type TimedSpan } from './spans.ts'
import { SECOND, timesIn } from './times.ts'

/** A part of a film that somebody points at. */
export type Part = Span & {
  /** What stands beside it */
  name?: string
  /** A clip is to be found in it, and begins and ends there. */
  isWithin?: true
  /** What stands beside it wants it left out, whatever becomes of the others. */
  isOut?: true
  /** Nobody has told how long it lasts. */
  isOfAnyLength?: true
}

/** Parts that stand together in a text: all of them are wanted, or none. */
export type PartList = { start: number; end: number; parts: Part[] }

type Line = {
  start: number
  end: number
  text: string
  spans: TimedSpan[]
  /** Where the lines begin that only tell its number */
  numberedAt?: number
}

function lineOf(text: string, start: number, columns?: Columns): Line {
  const spans = spansIn(text, columns).map((span) => ({
    ...span,
    start: span.start + start,
    end: span.end + start,
  }))
  return { start, end: start + text.length, text, spans }
}

/** How many times each line of a table has, and which of three is the difference of the two others. */
function columnsOf(lines: string[]): Columns | undefined {
  const rows = lines
    .map((line) => timesIn(line).flatMap(({ ms, kind }) => (kind === 'clock' ? ms : [])))
    .filter(({ length }) => length > 0)
  const [{ length } = []] = rows
  if (rows.length < 2 || rows.some((row) => row.length !== length)) return undefined
  const isLengthAt = (at: number): boolean =>
    rows.every((row) => {
      const [from, to] = row.toSpliced(at, 1) as [number, number]
      return Math.abs(Math.abs(to - from) - row[at]!) <= SECOND
    })
  const lengthAt = length === 3 ? [2, 0, 1].find(isLengthAt) : undefined
  return { isPair: length === 2 || lengthAt !== undefined, lengthAt }
}

const isWordless = (text: string): boolean => !/\p{L}/u.test(text)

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

type NamedSpan = TimedSpan & { name?: string }

/** Where only beginnings are told, one at 0:00 opens the first of several chapters. */
function partsOf(spans: NamedSpan[]): Part[] {
  const areChapters = spans.every(({ isPoint, from }, at) => isPoint && (at > 0 || from.ms === 0))
  return spans.map(({ from, to, isPoint, name }, at): Part => {
    const next = spans[at + 1]?.from
    if (!isPoint) return { from, to, name }
    if (areChapters) return { from, to: next ?? END, name, isWithin: true }
    const endMs = from.ms + USUAL_MS
    const isNear = next && next.ms > from.ms && next.ms < endMs
    return { from, to: isNear ? next : pointAt(endMs), name, isOfAnyLength: true }
  })
}

const LABELS = /\b(?:in|out|start|end|from|to|tc|timecode|duration|length|clip)\b/gi

/** What a row says beside its times */
function nameIn({ text }: Line): string | undefined {
  const told = [...spansIn(text), ...timesIn(text)]
  const words = told.reduce(
    (left, { start, end }) => left.slice(0, start) + '\t'.repeat(end - start) + left.slice(end),
    text,
  )
  const own = words.replace(NUMBERING, (mark) => (mark.includes('\t') ? mark : ''))
  return own
    .split(/[\t|;]/)
    .map((cell) => cell.replaceAll(/^[^\p{L}\p{N}"“]+|[\s,:([–—-]+$/gu, ''))
    .find((cell) => !isWordless(cell.replaceAll(LABELS, '')))
}

/** Between the parts of one sentence */
const JOINT = /^[\s,;&+)(]*(?:(?:and|plus|then|und|y|et|e)\b[\s(]*)?(?:(?:from|at)\s)?$/i

/** The lists of a line that stands by itself: parts with nothing between them but commas or "and" */
function listsOfLine({ spans, text, start }: Line): PartList[] {
  const runs: TimedSpan[][] = []
  for (const span of spans) {
    const last = runs.at(-1)?.at(-1)
    if (last && JOINT.test(text.slice(last.end - start, span.start - start)))
      runs.at(-1)!.push(span)
    else runs.push([span])
  }
  return runs
    .filter((run) => run.length > 1 || !run[0]!.isPoint)
    .map((run) => ({ start: run[0]!.start, end: run.at(-1)!.end, parts: partsOf(run) }))
}

/** "Name, In, Out" above the rows of a table has as many cells as these. */
const CELL = /[\t|;,]/g
const cellsIn = ({ text }: Line): number => text.match(CELL)?.length ?? 0
const isHead = (line: Line | undefined, row: Line): boolean =>
  line?.spans.length === 0 && cellsIn(row) > 0 && cellsIn(line) === cellsIn(row)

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
  const lines = found
    .map(({ 0: line, index }) => lineOf(line, index, columns))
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
    const { text: line, start } = lines[at]!
    if (rows.length > 1) lists.push(tableOf(lines, rows, isApart))
    else lists.push(...listsOfLine(lineOf(line, start)))
    at = rows.at(-1)! + 1
  }
  return lists
}

const isNextRow = (lines: Line[], at: number): boolean =>
  isRow(lines[at]!) && lines[at + 1] !== undefined && isRow(lines[at + 1]!)
