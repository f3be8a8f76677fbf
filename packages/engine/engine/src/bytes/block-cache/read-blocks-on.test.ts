/*
 * Streams 40 blocks through `readBlocksOn` onto a disk whose writes never finish, and checks that
 * all blocks still arrive while few writes are started.
 */
import { expect, test } from 'vitest'

import type { SizedSource } from '../byte-source.ts'
import type { DiskTier } from './disk/index.ts'
import { BLOCK_BYTES } from './memory-blocks.ts'
import { readBlocksOn } from './read-blocks-on.ts'

test('a disk that is slower than the link does not pile up what it still has to write', async () => {
  let writing = 0
  const disk: DiskTier = {
    hasWorker: true,
    hasFailed: false,
    storedBytes: 0,
    noteUse: () => undefined,
    read: async () => undefined,
    store: () => {
      writing += 1
      return new Promise(() => undefined)
    },
    trim: () => undefined,
  }
  const source: SizedSource = {
    id: 'slow disk',
    size: 40 * BLOCK_BYTES,
    read: () => Promise.reject(new Error('only read in pieces')),
    async *readPieces({ length }, pieceBytes) {
      for (let at = 0; at < length; at += pieceBytes) {
        // At 10 ms a block the link is slower than the 8 ms that count as quick. Without the wait
        // no block might be stored, and the bound on writes would prove nothing.
        await new Promise((resolve) => setTimeout(resolve, 10))
        yield new Uint8Array(pieceBytes)
      }
    },
  }
  let blocks = 0
  for await (const _ of readBlocksOn(disk, source, 0, new AbortController().signal)) blocks += 1
  expect(blocks).toBe(40)
  expect(writing).toBeLessThan(20)
})
