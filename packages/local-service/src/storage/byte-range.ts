export type ByteRange = { first: number; last: number }

/** The bytes that a Range header asks for; null for the whole file, "unsatisfiable" for none. */
export function byteRangeOf(
  header: string | undefined,
  size: number,
): ByteRange | null | 'unsatisfiable' {
  const [, from = '', to = ''] = header?.match(/^bytes=(\d*)-(\d*)$/) ?? []
  if (from === '' && to === '') return null
  const first = from === '' ? Math.max(0, size - Number(to)) : Number(from)
  const last = from === '' || to === '' ? size - 1 : Math.min(Number(to), size - 1)
  return first > last ? 'unsatisfiable' : { first, last }
}

/** What a Content-Range header of an upload says; no bytes for a question about the held ones. */
export type UploadRange = { bytes: ByteRange | null; total: number }

export function uploadRangeOf(header: string | undefined): UploadRange | undefined {
  const [, asterisk, first, last, total] =
    header?.match(/^bytes (?:(\*)|(\d+)-(\d+))\/(\d+)$/) ?? []
  if (total === undefined) return undefined
  if (asterisk) return { bytes: null, total: Number(total) }
  const bytes = { first: Number(first), last: Number(last) }
  const isSound = bytes.first <= bytes.last && bytes.last < Number(total)
  return isSound ? { bytes, total: Number(total) } : undefined
}
