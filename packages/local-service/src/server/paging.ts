export type Page<Row> = { rows: Row[]; nextCursor: string | null }

/** One page of rows, newest first. A cursor outlives the removal of the row that it names. */
export function pageOf<Row>(
  rows: Row[],
  query: URLSearchParams,
  { keyOf, maxLimit = 100 }: { keyOf: (row: Row) => string; maxLimit?: number },
): Page<Row> {
  const limit = Math.min(Math.max(1, Number(query.get('limit')) || 20), maxLimit)
  const cursor = query.get('cursor')
  const left = rows
    .map((row) => ({ row, key: keyOf(row) }))
    .filter(({ key }) => !cursor || key < cursor)
    .sort((a, b) => (a.key < b.key ? 1 : -1))
  const page = left.slice(0, limit)
  return {
    rows: page.map(({ row }) => row),
    nextCursor: left.length > limit ? page.at(-1)!.key : null,
  }
}

export const matchesSearch = (name: string, search: string | null): boolean =>
  name.toLowerCase().includes((search ?? '').trim().toLowerCase())
