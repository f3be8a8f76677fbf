/*
 * Lists the packets of each logical stream in an Ogg file as byte spans, without reading the audio
 * data itself. The scan hops from page to page, reading just the header and the lacing table, and
 * sorts pages by serial number. Each lacing table extends the packet left open by the stream's
 * previous page. Packet bytes are fetched later, by joining a packet's spans.
 */
import { joinBytes } from '../../bytes/index.ts'
import type { ReadBytes } from '../demuxer.ts'
import type { ByteSpan } from '../sample-tables.ts'

/** One packet: a piece of every page that it touches. */
export type OggPacket = ByteSpan[]
export type OggStream = { serial: number; packets: OggPacket[] }

const PAGE_HEADER_BYTES = 27
const FULL_SEGMENT = 255
const CAPTURE_PATTERN = [0x4f, 0x67, 0x67, 0x53]

export const isOggStart = (bytes: Uint8Array): boolean =>
  CAPTURE_PATTERN.every((byte, index) => bytes[index] === byte)

/**
 * Segments that touch merge into one span, while a page header in between starts a new one.
 */
const extend = (packet: OggPacket, offset: number, size: number): void => {
  const last = packet.at(-1)
  if (last && last.offset + last.size === offset) last.size += size
  else packet.push({ offset, size })
}

type OpenStream = OggStream & { open: OggPacket }

/**
 * Lacing 255, 45, 255 with data at 1000 closes a packet of 300 bytes at 1000 and leaves 255 bytes
 * at 1300 open for the next page.
 */
const addPage = (stream: OpenStream, lacing: Uint8Array, dataOffset: number): void => {
  let at = dataOffset
  for (const size of lacing) {
    if (size > 0) extend(stream.open, at, size)
    at += size
    // A full segment means that the packet goes on; a packet of exactly 255 bytes ends with a
    // segment of 0.
    if (size === FULL_SEGMENT) continue
    if (stream.open.length > 0) stream.packets.push(stream.open)
    stream.open = []
  }
}

export const scanOggPages = async (read: ReadBytes, size: number): Promise<OggStream[]> => {
  const streams = new Map<number, OpenStream>()
  let at = 0
  while (at < size) {
    // A download that broke off ends inside a page, of which no reader takes anything.
    if (at + PAGE_HEADER_BYTES > size) break
    const header = await read(at, at + PAGE_HEADER_BYTES)
    if (!isOggStart(header)) throw new Error(`Ogg page at ${at} has no capture pattern`)
    const view = new DataView(header.buffer, header.byteOffset, header.byteLength)
    const serial = view.getUint32(14, true)
    const lacingEnd = at + PAGE_HEADER_BYTES + header[26]!
    if (lacingEnd > size) break
    const lacing = await read(at + PAGE_HEADER_BYTES, lacingEnd)
    // The sum starts at the end of the lacing table, so it gives the file offset of the next page.
    const end = lacing.reduce((sum, length) => sum + length, lacingEnd)
    if (end > size) break
    const stream = streams.get(serial) ?? { serial, packets: [], open: [] }
    streams.set(serial, stream)
    addPage(stream, lacing, lacingEnd)
    at = end
  }
  // A packet still open at the end of the scan is left out.
  return [...streams.values()].map(({ serial, packets }) => ({ serial, packets }))
}

export const readPacket = async (read: ReadBytes, packet: OggPacket): Promise<Uint8Array> => {
  const pieces: Uint8Array[] = []
  for (const { offset, size } of packet) pieces.push(await read(offset, offset + size))
  return joinBytes(pieces)
}
