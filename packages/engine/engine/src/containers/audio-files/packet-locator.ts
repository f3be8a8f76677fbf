import { joinBytes } from '../../bytes/index.ts'
import type { ReadBytes } from '../demuxer.ts'
import type { ByteSpan } from '../sample-tables.ts'

type Read = { start: number; bytes: Uint8Array }

/** More than the toolkit keeps: its packets may come out of any read that it still holds. */
const REMEMBERED_READS = 64

const endOf = ({ start, bytes }: Read): number => start + bytes.length

export const haveSameBytes = (a: Uint8Array, b: Uint8Array): boolean => {
  if (a.length !== b.length) return false
  for (let index = 0; index < a.length; index += 1) if (a[index] !== b[index]) return false
  return true
}

const positionOf = (needle: Uint8Array, haystack: Uint8Array, from: number): number => {
  if (needle.length === 0) return -1
  const last = haystack.length - needle.length
  for (let at = haystack.indexOf(needle[0]!, from); at !== -1 && at <= last;) {
    if (haveSameBytes(needle, haystack.subarray(at, at + needle.length))) return at
    at = haystack.indexOf(needle[0]!, at + 1)
  }
  return -1
}

/** What was read from an offset on, with neighbouring reads as one. */
const stretchesFrom = (reads: readonly Read[], from: number): Read[] => {
  const stretches: { start: number; end: number; pieces: Uint8Array[] }[] = []
  const inOrder = reads.filter((read) => endOf(read) > from).toSorted((a, b) => a.start - b.start)
  for (const read of inOrder) {
    const last = stretches.at(-1)
    if (last && read.start <= last.end) {
      last.pieces.push(read.bytes.subarray(last.end - read.start))
      last.end = Math.max(last.end, endOf(read))
    } else {
      stretches.push({ start: read.start, end: endOf(read), pieces: [read.bytes] })
    }
  }
  return stretches.map(({ start, pieces }) => ({ start, bytes: joinBytes(pieces) }))
}

export type PacketLocator = {
  /** To be given to the toolkit. */
  read: ReadBytes
  /** Of several places with the same bytes, the first from `expected` on: the last packet's end. */
  locate(data: Uint8Array, expected?: number): ByteSpan | undefined
}

/**
 * The toolkit does not say where a packet lies, but its bytes came out of a recent read: as a view of
 * them, or as a copy when the packet lies across two reads.
 */
export const createPacketLocator = (read: ReadBytes): PacketLocator => {
  const reads: Read[] = []
  let lastEnd = 0

  const offsetOfView = (data: Uint8Array): number | undefined => {
    const viewed = reads.find(({ bytes }) => bytes.buffer === data.buffer)
    return viewed && viewed.start + data.byteOffset - viewed.bytes.byteOffset
  }

  const offsetOfCopy = (data: Uint8Array, from: number): number | undefined => {
    for (const { start, bytes } of stretchesFrom(reads, from)) {
      const at = positionOf(data, bytes, Math.max(0, from - start))
      if (at !== -1) return start + at
    }
    return undefined
  }

  return {
    async read(start, end) {
      const bytes = await read(start, end)
      reads.unshift({ start, bytes })
      reads.length = Math.min(reads.length, REMEMBERED_READS)
      return bytes
    },
    locate(data, expected = lastEnd) {
      const offset = offsetOfView(data) ?? offsetOfCopy(data, expected) ?? offsetOfCopy(data, 0)
      if (offset === undefined) return undefined
      lastEnd = offset + data.length
      return { offset, size: data.length }
    },
  }
}
