/*
 * Compares `hashFile` with known digests for contents that end its reading loop at different
 * points.
 */
import { truncate, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { HASH_CHUNK_BYTES, hashFile } from './file-hash.ts'

test('gives the digests that other xxHash128 programs give', async () => {
  const path = join(await temporaryFolder(), 'file')
  await writeFile(path, '')
  expect(await hashFile(path)).toBe('99aa06d3014798d86001c324468d497f')
  await writeFile(path, 'Kavrix')
  expect(await hashFile(path)).toBe('2af65792dd581c5dd891943b9c77107b')
  // Takes three pieces of 16,777,216 bytes at most; the last has 6,445,568, less than half a
  // piece.
  await writeFile(path, Buffer.alloc(40_000_000, 'k'))
  expect(await hashFile(path)).toBe('a404d48447a7827a7ee5bbe07fa0e382')
  // A file that ends exactly with a piece.
  await truncate(path, HASH_CHUNK_BYTES)
  // Only a further, empty read reveals the end here.
  expect(await hashFile(path)).toBe('33acadd0cee21200f6076a6058e80fcb')
})
