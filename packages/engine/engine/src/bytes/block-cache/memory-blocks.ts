/*
 * Keeps blocks in one map, whose insertion order stands for their age, beside a running total of
 * their bytes. Taking or keeping a block moves it to the end, and trimming deletes from the front
 * until the total fits the budget. Keeping does not trim, so the total may exceed the budget until
 * `trimMemoryBlocks` runs.
 */
import { getDeviceBudgets, registerCacheUsage } from '../../device/index.ts'
import type { ByteRange } from '../byte-source.ts'

/** The unit of download, memory and disk. */
export const BLOCK_BYTES = 1_048_576

/** In order of last use, the oldest first. */
const blocks = new Map<string, Uint8Array>()
let heldBytes = 0

registerCacheUsage('memoryBlocks', 'cpu', () => ({
  bytes: heldBytes,
  budget: getDeviceBudgets().cpu.memoryBlocks,
  entries: blocks.size,
}))

export const blockKey = (sourceId: string, block: number): string => `${sourceId}:${block}`

export const blocksOfRange = ({ offset, length }: ByteRange): number[] => {
  const first = Math.floor(offset / BLOCK_BYTES)
  // Counts the last byte, not the end: offset 0 with length 1,048,576 gives block 0 alone.
  const last = Math.floor((offset + length - 1) / BLOCK_BYTES)
  return Array.from({ length: last - first + 1 }, (_, index) => first + index)
}

export const takeMemoryBlock = (key: string): Uint8Array | undefined => {
  const bytes = blocks.get(key)
  if (bytes) {
    blocks.delete(key)
    blocks.set(key, bytes)
  }
  return bytes
}

export const isInMemory = (key: string): boolean => blocks.has(key)

export const keepMemoryBlock = (key: string, bytes: Uint8Array): void => {
  // A block kept again replaces its old bytes, so only the difference is added.
  heldBytes += bytes.length - (blocks.get(key)?.length ?? 0)
  blocks.delete(key)
  blocks.set(key, bytes)
}

export const trimMemoryBlocks = (): void => {
  const budget = getDeviceBudgets().cpu.memoryBlocks
  for (const [key, bytes] of blocks) {
    if (heldBytes <= budget) return
    blocks.delete(key)
    heldBytes -= bytes.length
  }
}
