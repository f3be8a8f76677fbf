import { filmWordsIn } from '../../film-names/film-words.ts'
import { inOrder } from '../marked/passages.ts'
import { columnsOf } from './columns.ts'
import { countedPartsIn } from './counted-parts.ts'
import { isRow, isWordless, type Line, lineOf } from './lines.ts'
import type { PartList } from './parts.ts'
import { listsOfLine } from './sentence-lists.ts'
import { isOnlyTimes, tableOf } from './tables.ts'
import { timesIn } from './times.ts'

/** A number or a rule between the rows of a table tells nothing. */
const isBare = ({ text, spans }: Line): boolean => spans.length === 0 && isWordless(text)
const LINE = /[^⏎\n]*[^⏎\s][^⏎\n]*/g

/** The lines of a message that tell anything, each with the film that those above it name */
function linesOf(text: string): Line[] {
  const found = [...text.matchAll(LINE)]
  const columns = columnsOf(found.map(([line]) => line))
  let film: string | undefined
  let numberedAt: number | undefined
  return found.flatMap(({ 0: words, index }): Line[] => {
    if (timesIn(words).length === 0) film = filmWordsIn(words)[0] ?? film
    const line = lineOf(words, index, columns, film)
    if (isBare(line)) {
      numberedAt ??= index
      return []
    }
    const numbered = { ...line, numberedAt }
    numberedAt = undefined
    return [numbered]
  })
}

/** The places of the lines that tell parts as this one does, and whether their names stand between them */
function rowsFrom(lines: Line[], first: number): { rows: number[]; isApart: boolean } {
  const isRowAt = (at: number): boolean => lines[at] !== undefined && isRow(lines[at])
  const isApart = isOnlyTimes(lines[first]) && !isRowAt(first + 1)
  const rows = [first]
  const step = isApart ? 2 : 1
  for (let at = first + step; isApart ? isOnlyTimes(lines[at]) : isRowAt(at); at += step)
    rows.push(at)
  return { rows: isRowAt(first) ? rows : [first], isApart }
}

function timedListsIn(text: string): PartList[] {
  const lines = linesOf(text)
  const lists: PartList[] = []
  for (let at = 0; at < lines.length;) {
    const { rows, isApart } = rowsFrom(lines, at)
    const { text: words, start, spans } = lines[at]!
    if (rows.length > 1) lists.push(tableOf(lines, rows, isApart))
    else lists.push(...listsOfLine(lineOf(words, start, undefined, spans[0]?.film)))
    at = rows.at(-1)! + 1
  }
  return lists
}

/** All parts of a film that a text tells by their times, or with a number for each, as they stand together. */
export function partListsIn(text: string): PartList[] {
  const counted = countedPartsIn(text)
  if (!counted) return timedListsIn(text)
  const { start, end } = counted
  const others = timedListsIn(text.slice(0, start) + '.'.repeat(end - start) + text.slice(end))
  return inOrder([...others, counted])
}
