/** Boxes of an MP4 or QuickTime file: a length, a type, then the content. */

export type BoxHeader = {
  type: string
  headerBytes: number
  /** Header included; undefined when the box reaches to the end of the file. */
  size: number | undefined
}

export type Box = { type: string; content: DataView }

export const LONGEST_HEADER_BYTES = 16
const SHORT_HEADER_BYTES = 8

export const textAt = (view: DataView, at: number, length: number): string =>
  String.fromCharCode(...new Uint8Array(view.buffer, view.byteOffset + at, length))

export const viewOf = (view: DataView, at: number, length = view.byteLength - at): DataView =>
  new DataView(view.buffer, view.byteOffset + at, length)

export const bytesOf = (view: DataView): Uint8Array =>
  new Uint8Array(view.buffer, view.byteOffset, view.byteLength)

/** Undefined where no box can begin: too few bytes, or a size smaller than its own header. */
export const readBoxHeader = (view: DataView, at = 0): BoxHeader | undefined => {
  if (at + SHORT_HEADER_BYTES > view.byteLength) return undefined
  const type = textAt(view, at + 4, 4)
  const size = view.getUint32(at)
  if (size === 0) return { type, headerBytes: SHORT_HEADER_BYTES, size: undefined }
  if (size !== 1) {
    return size < SHORT_HEADER_BYTES ? undefined : { type, headerBytes: SHORT_HEADER_BYTES, size }
  }
  if (at + LONGEST_HEADER_BYTES > view.byteLength) return undefined
  const longSize = Number(view.getBigUint64(at + 8))
  if (longSize < LONGEST_HEADER_BYTES || !Number.isSafeInteger(longSize)) return undefined
  return { type, headerBytes: LONGEST_HEADER_BYTES, size: longSize }
}

/** Far more than any writer needs. Millions of empty ones would take all memory. */
const MOST_CHILDREN = 100_000

/** The boxes inside a box, up to the first thing that is none. */
export const childrenOf = (content: DataView): Box[] => {
  const boxes: Box[] = []
  let at = 0
  for (;;) {
    const header = readBoxHeader(content, at)
    const end = at + (header?.size ?? content.byteLength - at)
    if (!header || end > content.byteLength) return boxes
    if (boxes.length === MOST_CHILDREN) {
      throw new Error(`More than ${MOST_CHILDREN} boxes in one box of an MP4 file`)
    }
    const start = at + header.headerBytes
    boxes.push({ type: header.type, content: viewOf(content, start, end - start) })
    at = end
  }
}

/** The content of the first box at this path, such as "mdia/minf/stbl". */
export const findBox = (content: DataView, path: string): DataView | undefined => {
  let found: DataView | undefined = content
  for (const type of path.split('/')) {
    found = found && childrenOf(found).find((box) => box.type === type)?.content
  }
  return found
}

export type BoxTable = {
  count: number
  view: DataView
  /** Where the first entry begins. */
  start: number
}

/**
 * A counted table whose entries have one size. Counts are checked against the bytes that are there
 * before anything is allocated for them.
 */
export const readTable = (
  content: DataView,
  options: { name: string; countAt: number; entryBytes: number },
): BoxTable => {
  const { name, countAt, entryBytes } = options
  const start = countAt + 4
  const count = content.byteLength < start ? 0 : content.getUint32(countAt)
  if (start + count * entryBytes > content.byteLength) {
    throw new Error(`MP4 ${name} table claims ${count} entries in ${content.byteLength} bytes`)
  }
  return { count, view: content, start }
}
