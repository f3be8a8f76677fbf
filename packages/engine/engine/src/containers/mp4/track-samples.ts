/*
 * Turns the sample tables of a movie box into columns with one entry for each sample. The file
 * stores no position for a single sample, so readListedSamples walks the chunks in order and lays
 * the samples of a chunk end to end. Sizes are looked up by sample number, while run lengths,
 * chunk entries and keyframes come from closures that remember their place in a table. Those
 * closures only move forward, so chunks and samples have to be asked for in rising order, and each
 * run reader exactly once per sample.
 */
import { createSampleColumns, MOST_SAMPLES } from '../sample-columns.ts'
import type { SampleColumnsBuilder } from '../sample-columns.ts'
import { findBox, readTable } from './boxes.ts'
import type { BoxTable } from './boxes.ts'

/** Samples as the movie box lists them: run lengths of times, sizes, and chunks of the file. */

const emptyTable = (view: DataView): BoxTable => ({ count: 0, view, start: 0 })

/**
 * A missing table reads as one with no entries, so the readers built on it need no case of their
 * own for it.
 */
const tableOf = (samples: DataView, name: string, entryBytes: number): BoxTable => {
  const content = findBox(samples, name)
  return content ? readTable(content, { name, countAt: 4, entryBytes }) : emptyTable(samples)
}

/** Walks a table of runs, each a count and a value, one sample at a time. */
const createRunReader = (table: BoxTable, isSigned: boolean) => {
  // Runs of length zero are skipped, and after the last run its value repeats; an empty table
  // gives 0 throughout. The runs (2, 100), (0, 7), (1, 50) yield 100, 100, 50 and then 50 again.
  let entry = -1
  let left = 0
  let value = 0
  return (): number => {
    while (left === 0 && entry + 1 < table.count) {
      entry += 1
      const at = table.start + entry * 8
      left = table.view.getUint32(at)
      value = isSigned ? table.view.getInt32(at + 4) : table.view.getUint32(at + 4)
    }
    if (left > 0) left -= 1
    return value
  }
}

type Sizes = { count: number; sizeOf: (sample: number) => number }

const readCompactSizes = (content: DataView): Sizes => {
  const bits = content.getUint8(7)
  const count = content.getUint32(8)
  // The claimed entries must fit in the box before a size is read. Five sizes of 4 bits need 12 +
  // 2.5 bytes, so a content of 14 bytes is refused.
  if (![4, 8, 16].includes(bits) || 12 + (count * bits) / 8 > content.byteLength) {
    throw new Error(`MP4 stz2 table claims ${count} entries in ${content.byteLength} bytes`)
  }
  const sizeOf = (sample: number): number => {
    if (bits === 16) return content.getUint16(12 + sample * 2)
    if (bits === 8) return content.getUint8(12 + sample)
    // Two sizes share a byte, the even sample in the upper half: 0x5a holds 5 for sample 0 and 10
    // for sample 1.
    const pair = content.getUint8(12 + (sample >> 1))
    return sample % 2 === 0 ? pair >> 4 : pair & 15
  }
  return { count, sizeOf }
}

const readSizes = (samples: DataView, fileSize: number): Sizes => {
  const compact = findBox(samples, 'stz2')
  if (compact && compact.byteLength >= 12) return readCompactSizes(compact)
  const content = findBox(samples, 'stsz')
  if (!content || content.byteLength < 12) return { count: 0, sizeOf: () => 0 }
  const constantSize = content.getUint32(4)
  // Zero means that the sizes differ and follow one by one; another value is the size of every
  // sample, and no list is read.
  if (constantSize === 0) {
    const { count, view, start } = readTable(content, { name: 'stsz', countAt: 8, entryBytes: 4 })
    return { count, sizeOf: (sample) => view.getUint32(start + sample * 4) }
  }
  const count = content.getUint32(8)
  // No list backs the count here, so it is held against the file size and the sample limit before
  // columns of that length are allocated.
  if (count * constantSize > fileSize || count > MOST_SAMPLES) {
    throw new Error(`MP4 stsz table claims ${count} samples of ${constantSize} bytes`)
  }
  return { count, sizeOf: () => constantSize }
}

const readChunkOffsets = (
  samples: DataView,
): { count: number; offsetOf: (n: number) => number } => {
  const long = findBox(samples, 'co64')
  if (!long) {
    const { count, view, start } = tableOf(samples, 'stco', 4)
    return { count, offsetOf: (chunk) => view.getUint32(start + chunk * 4) }
  }
  const { count, view, start } = readTable(long, { name: 'co64', countAt: 4, entryBytes: 8 })
  return { count, offsetOf: (chunk) => Number(view.getBigUint64(start + chunk * 8)) }
}

/** How many samples each chunk holds, chunk after chunk. */
const createChunkReader = (samples: DataView) => {
  const { count, view, start } = tableOf(samples, 'stsc', 12)
  let entry = 0
  return (chunk: number): number => {
    // The table counts chunks from 1 and an entry holds until the next one starts. With entries
    // that start at 1 and 4, chunks 0 to 2 use the first, and chunk 3 moves on to the second.
    while (entry + 1 < count && view.getUint32(start + (entry + 1) * 12) <= chunk + 1) entry += 1
    return count === 0 ? 0 : view.getUint32(start + entry * 12 + 4)
  }
}

const createKeyframeReader = (samples: DataView) => {
  const content = findBox(samples, 'stss')
  // Without this table every sample is a keyframe.
  if (!content) return () => true
  const { count, view, start } = readTable(content, { name: 'stss', countAt: 4, entryBytes: 4 })
  let entry = 0
  return (sample: number): boolean => {
    while (entry < count && view.getUint32(start + entry * 4) < sample + 1) entry += 1
    return entry < count && view.getUint32(start + entry * 4) === sample + 1
  }
}

export type ListedSamples = {
  columns: SampleColumnsBuilder
  /** Where the decode time stands after the last sample. */
  nextDecodeTime: number
}

export const readListedSamples = (samples: DataView, fileSize: number): ListedSamples => {
  const { count, sizeOf } = readSizes(samples, fileSize)
  const chunks = readChunkOffsets(samples)
  const samplesInChunk = createChunkReader(samples)
  const nextDuration = createRunReader(tableOf(samples, 'stts', 8), false)
  const nextOffset = createRunReader(tableOf(samples, 'ctts', 8), true)
  const isKeyframe = createKeyframeReader(samples)
  const columns = createSampleColumns(count)
  let decodeTime = 0
  // Whichever ends first, chunks or sizes, ends the walk, so the columns can hold fewer samples
  // than the size table counts.
  for (let chunk = 0; chunk < chunks.count && columns.length < count; chunk += 1) {
    let offset = chunks.offsetOf(chunk)
    const end = Math.min(count, columns.length + samplesInChunk(chunk))
    for (let sample = columns.length; sample < end; sample += 1) {
      const size = sizeOf(sample)
      const duration = nextDuration()
      // Samples of 100 and 50 bytes in a chunk at 1000 get the offsets 1000 and 1100. The
      // presentation time is the decode time plus a signed shift, so it can be negative.
      columns.add(offset, size, decodeTime + nextOffset(), duration, isKeyframe(sample))
      offset += size
      decodeTime += duration
    }
  }
  return { columns, nextDecodeTime: decodeTime }
}
