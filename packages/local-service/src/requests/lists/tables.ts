import { FILM_WORD } from '../../film-names/film-words.ts'
import { isRow, isWordless, type Line, NUMBERING } from './lines.ts'
import { type PartList, partsOf } from './parts.ts'
import { spansIn } from './spans.ts'
import { timesIn } from './times.ts'

/** They tell which time is which. */
export const LABELS = /\b(?:and|plus|in|out|start|end|from|to|tc|timecode|duration|length|clip)\b/gi

/** What holds a name and its times apart */
export const EDGE_SIGNS = /^[^\p{L}\p{N}"“]+|[\s,:;|/([–—-]+$/gu

/** "(a name)", whose opening is cut off */
const UNOPENED = /(?<=^[^(]*)\)$/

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
    .map((cell) => cell.replaceAll(EDGE_SIGNS, '').replace(UNOPENED, ''))
    .find((cell) => !isWordless(cell.replaceAll(LABELS, '')))
}

/** Whether a line tells a part, and nothing else */
export const isOnlyTimes = (line?: Line): boolean =>
  line !== undefined && isRow(line) && nameIn(line) === undefined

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

/** "- 3:10-3:50 and 8:00-8:45": what one item of a list tells is one clip. */
const isOneClip = ({ text, spans }: Line): boolean =>
  /^\s*- /.test(text) && spans.length > 1 && spans.every(({ film, isPoint }) => !film && !isPoint)

/** Rows of a table: they follow each other, or each has its name in the line above it, or below. */
export function tableOf(lines: Line[], rows: number[], isApart: boolean): PartList {
  const [first, last] = [rows[0]!, rows.at(-1)!]
  const above = lines[first - 1]
  const isAbove = isApart && above !== undefined && !CLOSED.test(above.text)
  const isBelow = isApart && !isAbove
  const nameOf = (at: number): string | undefined =>
    isApart ? lines[isAbove ? at - 1 : at + 1]?.text.trim() : nameIn(lines[at]!)
  const areJoined = rows.some((at) => isOneClip(lines[at]!))
  const spans = rows.flatMap((at) =>
    lines[at]!.spans.map((span, place) => {
      const count = areJoined ? (place > 0 && isOneClip(lines[at]!) ? 0 : 1) : undefined
      return { ...span, name: nameOf(at), count }
    }),
  )
  const opening = isAbove || isHead(above, lines[first]!) ? above! : lines[first]!
  const closing = (isBelow && lines[last + 1]) || lines[last]!
  return {
    start: opening.numberedAt ?? opening.start,
    end: closing.end,
    parts: partsOf(spans),
  }
}
