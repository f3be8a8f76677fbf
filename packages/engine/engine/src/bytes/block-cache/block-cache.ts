import { getDeviceBudgets, registerCacheUsage } from '../../device/index.ts'
import { checkRange } from '../byte-source.ts'
import type { ByteRange, ByteSource, SizedSource } from '../byte-source.ts'
import { isBlockCached, readSourceRange, registerBlockReader } from '../source-reads.ts'
import type { SourceReadOptions } from '../source-reads.ts'
import { createBlockDownloads } from './block-downloads.ts'
import { createDiskTier } from './disk/index.ts'
import {
  BLOCK_BYTES,
  blockKey,
  blocksOfRange,
  isInMemory,
  trimMemoryBlocks,
} from './memory-blocks.ts'
import { readBlocksOn } from './read-blocks-on.ts'

const startWorker = (): Worker => {
  if (typeof Worker === 'undefined') throw new Error('Worker is unavailable')
  return new Worker(new URL('./worker/block-cache.worker.ts', import.meta.url), {
    type: 'module',
    name: 'block-cache',
  })
}

const disk = createDiskTier({
  startWorker,
  estimateStorage: () => navigator.storage.estimate(),
  now: () => Date.now(),
})
const downloads = createBlockDownloads(disk, readSourceRange)

registerCacheUsage('blockCache', 'disk', () => ({
  bytes: disk.storedBytes,
  budget: disk.hasFailed ? 0 : getDeviceBudgets().disk.blockCache,
}))

/** Calls back once, when every one of `count` parts has started. */
const whenAllStarted = (count: number, started: (() => void) | undefined): (() => void) => {
  let waiting = count
  return () => {
    waiting -= 1
    if (waiting === 0) started?.()
  }
}

const readThroughBlocks = async (
  source: SizedSource,
  range: ByteRange,
  options: SourceReadOptions,
): Promise<Uint8Array> => {
  const { signal, dueIn, started } = options
  signal?.throwIfAborted()
  disk.noteUse(source.id)
  checkRange(range, source.size)
  const blocks = blocksOfRange(range)
  const partStarted = whenAllStarted(blocks.length, started)
  const parts = await Promise.all(
    blocks.map((block) =>
      downloads.acquire(source, block, { signal, dueIn, started: partStarted }),
    ),
  )
  signal?.throwIfAborted()
  const bytes = new Uint8Array(range.length)
  let copied = 0
  parts.forEach((part, index) => {
    const start = Math.max(0, range.offset - blocks[index]! * BLOCK_BYTES)
    const piece = part.subarray(start, start + range.length - copied)
    bytes.set(piece, copied)
    copied += piece.length
  })
  if (copied !== range.length) {
    throw new Error(`Block cache filled ${copied} bytes but ${range.length} were requested`)
  }
  return bytes
}

const isSized = (source: ByteSource): source is SizedSource => source.size !== undefined

/** The same bytes, kept in blocks in memory and on disk. */
export const withBlockCache = (source: ByteSource): ByteSource => {
  if (!isSized(source)) {
    throw new Error(`Block cache requires a source with a known size (source ${source.id})`)
  }
  if (isBlockCached(source)) return source
  const { id, size } = source
  const wrapper: ByteSource = {
    id,
    size,
    read: (range, { signal } = {}) => readThroughBlocks(source, range, { signal }),
    ...(source.close && { close: () => source.close?.() }),
  }
  registerBlockReader(wrapper, {
    read: (range, options) => readThroughBlocks(source, range, options),
    readOn: (offset, signal) => readBlocksOn(disk, source, offset, signal),
  })
  return wrapper
}

export const isRangeInMemory = (source: ByteSource, range: ByteRange): boolean =>
  isBlockCached(source) &&
  blocksOfRange(range).every((block) => isInMemory(blockKey(source.id, block)))

/** The block in which a range ends, of a source that is read in blocks. */
export const endBlockOf = (source: ByteSource, { offset, length }: ByteRange): number | undefined =>
  isBlockCached(source) ? Math.floor((offset + length - 1) / BLOCK_BYTES) : undefined

/** To be called after every drawn picture: a pass never pays for eviction while it reads. */
export const trimBlockCaches = (): void => {
  trimMemoryBlocks()
  disk.trim()
}
