import { open } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'

import type { SampleColumns } from '@kavrix/engine/mp4-tables'
import { z } from 'zod'

import { parseToolJson } from '../processes/tool-json.ts'
import { finiteNumber } from './ffprobe-output.ts'

/** Two keyframes after the first at the longest usual distance between them. */
const PACKETS_READ = 520
const KEYFRAMES_READ = 4
const IDR_PICTURE = 5
const LENGTH_BYTES = 4
const MOST_UNITS = 256
/** The place of a Matroska packet is that of its block, which begins with four bytes of its own. */
const BLOCK_HEADER_BYTES = 4

const packetsSchema = z.object({
  packets: z
    .array(z.object({ pos: z.string().optional(), size: z.string(), flags: z.string() }))
    .default([]),
})

export const firstPacketsArgs = (path: string): string[] => [
  ...'-v error -print_format json -select_streams V:0'.split(' '),
  ...`-show_entries packet=pos,size,flags -read_intervals %+#${PACKETS_READ}`.split(' '),
  path,
]

/** Where a frame lies in the file. */
type Place = { start: number; size: number }

/** Undefined when the bytes there are no chain of units that ends with the packet. */
const unitTypesAt = async (
  file: FileHandle,
  start: number,
  size: number,
): Promise<number[] | undefined> => {
  const types: number[] = []
  const header = Buffer.alloc(LENGTH_BYTES + 1)
  let offset = 0
  while (offset < size && types.length < MOST_UNITS) {
    const { bytesRead } = await file.read(header, 0, header.length, start + offset)
    if (bytesRead < header.length) return undefined
    types.push(header[LENGTH_BYTES]! & 31)
    offset += LENGTH_BYTES + header.readUInt32BE(0)
  }
  return offset === size ? types : undefined
}

type Keyframes = { isFirstFrame: boolean; places: Place[] }

/** Of the first packets that ffprobe has listed. */
export const keyframesOfPackets = (output: string): Keyframes => {
  const { packets } = parseToolJson('ffprobe', output, packetsSchema)
  const keyframes = packets.filter(({ flags }) => flags.includes('K'))
  const places = keyframes.flatMap((packet) => {
    const [start, size] = [finiteNumber(packet.pos), finiteNumber(packet.size)]
    return start === undefined || start < 0 || size === undefined ? [] : [{ start, size }]
  })
  return { isFirstFrame: keyframes[0] === packets[0], places }
}

export const keyframesOfTable = ({ offsets, sizes, keyframes }: SampleColumns): Keyframes => {
  const places: Place[] = []
  for (let at = keyframes.indexOf(1); at !== -1 && places.length < KEYFRAMES_READ;) {
    places.push({ start: offsets[at]!, size: sizes[at]! })
    at = keyframes.indexOf(1, at + 1)
  }
  return { isFirstFrame: keyframes[0] === 1, places }
}

/** Whether an H.264 stream begins with a keyframe, and decoding can start afresh at its next ones. */
export const areSelfContained = async (
  path: string,
  { isFirstFrame, places }: Keyframes,
): Promise<boolean> => {
  if (!isFirstFrame) return false
  await using file = await open(path)
  for (const { start, size } of places.slice(0, KEYFRAMES_READ)) {
    const types =
      (await unitTypesAt(file, start, size)) ??
      (await unitTypesAt(file, start + BLOCK_HEADER_BYTES, size))
    if (types && !types.includes(IDR_PICTURE)) return false
  }
  return true
}
