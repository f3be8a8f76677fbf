import type { Columns } from './spans.ts'
import { clocksIn, SECOND } from './times.ts'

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
export function columnsOf(lines: string[]): Columns | undefined {
  const rows = lines
    .map((line) => clocksIn(line).map(({ ms }) => ms))
    .filter(({ length }) => length > 0)
  const [{ length: count } = []] = rows
  if (!count || rows.length < 2 || rows.some(({ length }) => length !== count)) return undefined
  const repeated = repeatedIn(rows)
  return { count, repeated, isPair: count - repeated.length === 2 }
}
