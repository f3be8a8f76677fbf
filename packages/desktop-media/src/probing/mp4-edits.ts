import { open } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'

import { boxesOf, findBox, read } from './mp4-boxes.ts'
import type { Box } from './mp4-boxes.ts'

/**
 * How an MP4 or QuickTime file lays its tracks on the timeline: from one point on ("plain"), the
 * same without saying for how long ("endless"), or as several pieces or at another speed
 * ("pieces").
 */
export type Mp4Edits = 'plain' | 'endless' | 'pieces'

const NO_MEDIA = -1n
const NORMAL_RATE = 0x0001_0000

/** An edit list with more entries than these is in pieces, whatever they say. */
const MAX_ENTRIES_READ = 3

const editsOfList = async (file: FileHandle, list: Box): Promise<Mp4Edits> => {
  const head = await read(file, list.start, 8)
  if (head.length < 8) return 'plain'
  const isWide = head[0] === 1
  const entryBytes = isWide ? 20 : 12
  const count = head.readUInt32BE(4)
  if (count === 0) return 'plain'
  if (count >= MAX_ENTRIES_READ) return 'pieces'
  const bytes = await read(file, list.start + 8, count * entryBytes)
  if (bytes.length < count * entryBytes) return 'plain'
  const entries = Array.from({ length: count }, (_, index) => {
    const entry = bytes.subarray(index * entryBytes)
    return {
      duration: isWide ? entry.readBigUInt64BE(0) : BigInt(entry.readUInt32BE(0)),
      mediaTime: isWide ? entry.readBigInt64BE(8) : BigInt(entry.readInt32BE(4)),
      rate: entry.readUInt32BE(entryBytes - 4),
    }
  })
  // A delayed start is one empty piece before the media.
  const [media, ...others] = entries[0]?.mediaTime === NO_MEDIA ? entries.slice(1) : entries
  if (!media || others.length > 0 || media.mediaTime < 0n || media.rate !== NORMAL_RATE) {
    return 'pieces'
  }
  return media.duration === 0n ? 'endless' : 'plain'
}

const isPlayable = async (file: FileHandle, track: Box): Promise<boolean> => {
  const handler = await findBox(file, track, 'mdia', 'hdlr')
  const type = handler && (await read(file, handler.start + 8, 4)).toString('latin1')
  return type === 'vide' || type === 'soun'
}

export const readMp4Edits = async (path: string): Promise<Mp4Edits> => {
  await using file = await open(path)
  const { size } = await file.stat()
  const movie = await findBox(file, { type: 'file', offset: 0, start: 0, end: size }, 'moov')
  if (!movie) return 'plain'
  const found = new Set<Mp4Edits>()
  for await (const box of boxesOf(file, movie.start, movie.end)) {
    if (box.type !== 'trak' || !(await isPlayable(file, box))) continue
    const list = await findBox(file, box, 'edts', 'elst')
    if (list) found.add(await editsOfList(file, list))
  }
  if (found.has('pieces')) return 'pieces'
  return found.has('endless') ? 'endless' : 'plain'
}
