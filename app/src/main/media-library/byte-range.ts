/** Both ends are inclusive. */
export type ByteRange = { start: number; end: number }

/**
 * `whole` also covers a header that is absent or not understood; `unsatisfiable` is a well-formed
 * range that meets no byte of the file.
 */
export type RangeRequest =
  | { kind: 'whole' }
  | { kind: 'partial'; range: ByteRange }
  | { kind: 'unsatisfiable' }

/**
 * `range` names the bytes to send. It is undefined when there are none: with 416, and with 200 for
 * an empty file.
 */
export type RangeResponsePlan = {
  status: 200 | 206 | 416
  headers: Record<string, string>
  range: ByteRange | undefined
}

const WHOLE: RangeRequest = { kind: 'whole' }
const UNSATISFIABLE: RangeRequest = { kind: 'unsatisfiable' }

/**
 * Either number may be missing, so `bytes=-` matches as well and is sorted out later. A list such
 * as `bytes=0-1,5-6` doesn't match.
 */
const SINGLE_BYTE_RANGE = /^bytes=([0-9]*)-([0-9]*)$/

const suffixRange = (length: number, sizeBytes: number): RangeRequest => {
  if (!Number.isSafeInteger(length)) return WHOLE
  if (length === 0 || sizeBytes === 0) return UNSATISFIABLE
  // `bytes=-500` asks for the last 500 bytes: 700 to 1199 of 1200, but 0 to 299 of a file with
  // only 300.
  return {
    kind: 'partial',
    range: { start: Math.max(sizeBytes - length, 0), end: sizeBytes - 1 },
  }
}

const boundedRange = (start: number, end: number, sizeBytes: number): RangeRequest => {
  // An end before the start, as in `bytes=5-2`, makes the header invalid, which gives the whole
  // file and not 416.
  if (!Number.isSafeInteger(start) || !Number.isSafeInteger(end) || end < start) return WHOLE
  // In an empty file even `bytes=0-` starts past the end.
  if (start >= sizeBytes) return UNSATISFIABLE
  // `bytes=900-5000` of 1000 bytes is cut to 900 to 999.
  return { kind: 'partial', range: { start, end: Math.min(end, sizeBytes - 1) } }
}

/** A header that asks for anything but one range of bytes asks for the whole file. */
export const parseRangeHeader = (header: string | null, sizeBytes: number): RangeRequest => {
  const match = header === null ? null : SINGLE_BYTE_RANGE.exec(header.trim())
  const [, first = '', last = ''] = match ?? []
  if (first === '') return last === '' ? WHOLE : suffixRange(Number(last), sizeBytes)
  // An open end becomes the largest safe integer, which passes the check for exact numbers and is
  // then cut to the last byte.
  return boundedRange(
    Number(first),
    last === '' ? Number.MAX_SAFE_INTEGER : Number(last),
    sizeBytes,
  )
}

export const planRangeResponse = (
  header: string | null,
  sizeBytes: number,
  mimeType: string,
): RangeResponsePlan => {
  const request = parseRangeHeader(header, sizeBytes)
  const common = { 'Accept-Ranges': 'bytes', 'Content-Type': mimeType }
  if (request.kind === 'unsatisfiable') {
    const headers = { ...common, 'Content-Range': `bytes */${sizeBytes}`, 'Content-Length': '0' }
    return { status: 416, headers, range: undefined }
  }
  if (request.kind === 'whole') {
    // An empty file has no inclusive range, since its end would be -1.
    const range = sizeBytes === 0 ? undefined : { start: 0, end: sizeBytes - 1 }
    return { status: 200, headers: { ...common, 'Content-Length': String(sizeBytes) }, range }
  }
  const { start, end } = request.range
  // Both ends count, so 0 to 99 is a length of 100.
  const headers = {
    ...common,
    'Content-Range': `bytes ${start}-${end}/${sizeBytes}`,
    'Content-Length': String(end - start + 1),
  }
  return { status: 206, headers, range: request.range }
}
