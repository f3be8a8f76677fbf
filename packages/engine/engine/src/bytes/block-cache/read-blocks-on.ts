import type { SizedSource } from '../byte-source.ts'
import { readSourcePieces } from '../source-reads.ts'
import { lookUpOnDisk } from './block-downloads.ts'
import type { DiskTier } from './disk/index.ts'
import { BLOCK_BYTES, blockKey, keepMemoryBlock, takeMemoryBlock } from './memory-blocks.ts'

/**
 * What a gigabit per second needs. A quicker link belongs to this computer or to its network, and
 * reading the file again is no slower than reading the cache.
 */
const QUICK_BLOCK_MS = 8
/** What a slower disk leaves unwritten stays out of the cache; waiting blocks would fill the memory. */
const MOST_WRITES = 8

/** The blocks from one on, up to the first that would have to be downloaded. */
const heldBlocks = async function* (
  disk: DiskTier,
  source: SizedSource,
  first: number,
): AsyncGenerator<Uint8Array> {
  for (let block = first; block * BLOCK_BYTES < source.size; block += 1) {
    const held =
      takeMemoryBlock(blockKey(source.id, block)) ?? (await lookUpOnDisk(disk, source, block))
    if (!held) return
    yield held
  }
}

/** The blocks from one on, out of one answer. Keeping those of a quick link would only slow it. */
const downloadedBlocks = async function* (
  disk: DiskTier,
  source: SizedSource,
  first: number,
  signal: AbortSignal,
): AsyncGenerator<Uint8Array> {
  const offset = first * BLOCK_BYTES
  const rest = { offset, length: source.size - offset }
  let writing = 0
  const keep = async (block: number, bytes: Uint8Array): Promise<void> => {
    keepMemoryBlock(blockKey(source.id, block), bytes)
    if (writing === MOST_WRITES) return
    writing += 1
    await disk.store(source, block, bytes)
    writing -= 1
  }
  let block = first
  let waitedMs = 0
  let askedAt = performance.now()
  for await (const bytes of readSourcePieces(source, rest, BLOCK_BYTES, signal)) {
    waitedMs += performance.now() - askedAt
    if (bytes.length < Math.min(BLOCK_BYTES, source.size - block * BLOCK_BYTES)) return
    if (waitedMs > QUICK_BLOCK_MS * (block + 1 - first)) void keep(block, bytes.slice())
    yield bytes
    block += 1
    askedAt = performance.now()
  }
}

/** The bytes of a source from a place on, as `readSourceOn` gives them. */
export const readBlocksOn = async function* (
  disk: DiskTier,
  source: SizedSource,
  offset: number,
  signal: AbortSignal,
): AsyncGenerator<Uint8Array> {
  disk.noteUse(source.id)
  let at = offset
  for await (const block of heldBlocks(disk, source, Math.floor(offset / BLOCK_BYTES))) {
    const piece = block.subarray(at % BLOCK_BYTES)
    at += piece.length
    yield piece
  }
  const isAtBlock = at % BLOCK_BYTES === 0
  if (isAtBlock && at < source.size) {
    yield* downloadedBlocks(disk, source, at / BLOCK_BYTES, signal)
  }
}
