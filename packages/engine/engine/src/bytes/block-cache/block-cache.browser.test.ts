/*
 * Checks the cache in a real browser, against sources whose bytes follow from their offset. The
 * first tests wrap a source and count the reads that get through to it. The others work on the
 * disk tier directly, with a real worker and the private file storage of the origin, and start a
 * second tier where they need another page. Storage outlives a test, so each source gets an id of
 * its own.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { cdp } from 'vitest/browser'

import type { ByteRange, ByteSource } from '../byte-source.ts'
import { joinBytes } from '../join-bytes.ts'
import { readSourceOn, readSourceRange } from '../source-reads.ts'
import { onBlockCacheError } from './block-cache-error.ts'
import type { BlockCacheError } from './block-cache-error.ts'
import { isRangeInMemory, trimBlockCaches, withBlockCache } from './block-cache.ts'
import { createDiskTier } from './disk/index.ts'
import type { DiskTier } from './disk/index.ts'
import { BLOCK_BYTES } from './memory-blocks.ts'
import { cacheFileId } from './messages.ts'

/**
 * Two full blocks of 1,048,576 bytes and a last one of 402,848.
 */
const SIZE = 2_500_000

/**
 * The pattern repeats every 253 bytes, which does not divide the block size, so bytes taken from
 * the wrong block show up.
 */
const byteAt = (offset: number): number => (offset * 7) % 253

const createFile = (id: string) => {
  const reads: ByteRange[] = []
  const source: ByteSource & { size: number } = {
    id,
    size: SIZE,
    async read(range, { signal } = {}) {
      // Noted before the wait, so reads that are later aborted count too.
      reads.push(range)
      // The delay keeps a read open long enough for a second request to meet it.
      await new Promise((resolve) => setTimeout(resolve, 5))
      signal?.throwIfAborted()
      return Uint8Array.from({ length: range.length }, (_, index) => byteAt(range.offset + index))
    },
  }
  return { source, reads }
}

const startWorker = (): Worker =>
  new Worker(new URL('./worker/block-cache.worker.ts', import.meta.url), { type: 'module' })

/**
 * Each call makes a separate tier, which stands for another page on the same storage.
 */
const tier = (overrides: Partial<Parameters<typeof createDiskTier>[0]> = {}): DiskTier =>
  createDiskTier({
    startWorker,
    estimateStorage: () => navigator.storage.estimate(),
    now: () => Date.now(),
    ...overrides,
  })

const uniqueId = (name: string): string => `${name}-${crypto.randomUUID()}`

test('ranges over several blocks are read once, put together and kept', async () => {
  const { source, reads } = createFile(uniqueId('https://storage/a b.mp4'))
  const cached = withBlockCache(source)
  // Wrapping twice must not stack one cache on another.
  expect(withBlockCache(cached)).toBe(cached)
  // The range crosses the border at 1,048,576: 576 bytes from the first block and 1,024 from the
  // second. The small range beside it lies in the second block as well.
  const range = { offset: 1_048_000, length: 1600 }
  const [bytes] = await Promise.all([
    readSourceRange(cached, range),
    readSourceRange(cached, { offset: 1_048_600, length: 10 }),
  ])
  expect(bytes).toEqual(Uint8Array.from({ length: 1600 }, (_, i) => byteAt(1_048_000 + i)))
  // Two reads, not three: the overlapping request shared the download of the second block.
  expect(reads.map(({ length }) => length)).toEqual([BLOCK_BYTES, BLOCK_BYTES])
  expect(isRangeInMemory(cached, range)).toBe(true)
  await readSourceRange(cached, { offset: SIZE - 1, length: 1 })
  // The last block is cut at the end of the file.
  expect(reads.at(-1)).toEqual({ offset: 2 * BLOCK_BYTES, length: 402_848 })
  trimBlockCaches()
})

test('a download lives as long as somebody waits for it', async () => {
  const { source, reads } = createFile(uniqueId('shared'))
  const cached = withBlockCache(source)
  const [first, second] = [new AbortController(), new AbortController()]
  const range = { offset: 0, length: 4 }
  const leaving = readSourceRange(cached, range, { signal: first.signal })
  const staying = readSourceRange(cached, range, { signal: second.signal })
  // One of two waiting readers leaves while the download runs. It must fail with its own reason,
  // and the other must still get its bytes.
  first.abort(new Error('scrubbed away'))
  await expect(leaving).rejects.toThrow('scrubbed away')
  expect((await staying).length).toBe(4)
  // One read shows that the download was neither stopped nor started again.
  expect(reads.length).toBe(1)
})

test('what a slow link brings in order is kept', async () => {
  const { source, reads } = createFile(uniqueId('in order'))
  const cached = withBlockCache({
    ...source,
    async *readPieces({ offset, length }, pieceBytes) {
      // Each piece takes at least 20 ms and makes one call of `source.read`, so `reads` counts the
      // pieces.
      for (let at = offset; at < offset + length; at += pieceBytes) {
        await new Promise((resolve) => setTimeout(resolve, 20))
        yield source.read({ offset: at, length: Math.min(pieceBytes, offset + length - at) })
      }
    },
  })
  const readOn = async (offset: number): Promise<Uint8Array> => {
    const pieces = readSourceOn(cached, offset, new AbortController().signal)!
    return joinBytes(await Array.fromAsync(pieces))
  }
  const whole = await readOn(0)
  expect(whole.length).toBe(SIZE)
  expect(await readOn(1_500_000)).toEqual(whole.slice(1_500_000))
  // The first run took all three pieces; the second, from the middle of the file, added none.
  expect(reads.length).toBe(3)
})

test('blocks outlive the page that stored them, and one page at a time holds a source', async () => {
  const { source } = createFile(uniqueId('kept'))
  // As long as the last block, the one with index 2, which is stored below.
  const bytes = new Uint8Array(402_848).fill(9)
  const first = tier()
  expect(await first.read(source, 2)).toBeUndefined()
  await first.store(source, 2, bytes)
  expect(await first.read(source, 2)).toEqual(bytes)
  const second = tier()
  // The first page lets the source go as soon as it is asked to and does not need it.
  await vi.waitUntil(async () => (await second.read(source, 2)) !== undefined, 10_000)
  expect(await second.read(source, 2)).toEqual(bytes)
  // Block 0 was not stored, so finding the file must not pass for finding the block.
  expect(await second.read(source, 0)).toBeUndefined()
})

test('a block that is stored again counts once', async () => {
  const { source } = createFile(uniqueId('twice'))
  const disk = tier()
  await disk.read(source, 0)
  await disk.store(source, 0, new Uint8Array(BLOCK_BYTES))
  // The count of stored bytes may lag behind the store, so the test waits before it takes the
  // value to compare with.
  await vi.waitUntil(() => disk.storedBytes > 0, 15_000)
  const { storedBytes } = disk
  await disk.store(source, 0, new Uint8Array(BLOCK_BYTES))
  expect(disk.storedBytes).toBe(storedBytes)
})

test('a torn index is never trusted', async () => {
  const { source } = createFile(uniqueId('torn'))
  const root = await navigator.storage.getDirectory()
  const directory = await root.getDirectoryHandle('kavrix-block-cache', { create: true })
  // Both files of a source get 23 zero bytes, so the cache finds files under the right names with
  // no usable content.
  for (const suffix of ['.blocks.bin', '.bytes.bin']) {
    const name = `${cacheFileId(source.id)}${suffix}`
    const file = await directory.getFileHandle(name, { create: true })
    const writable = await file.createWritable()
    await writable.write(new Uint8Array(23))
    await writable.close()
  }
  const disk = tier()
  // The first trim opens the cache, which then looks through its files.
  disk.trim()
  // Clearing up runs in the background; the vanished index shows that it is done.
  await vi.waitUntil(async () => {
    const names = await Array.fromAsync(directory.keys())
    return !names.includes(`${cacheFileId(source.id)}.blocks.bin`)
  }, 10_000)
  expect(await disk.read(source, 0)).toBeUndefined()
})

describe('on a full disk', () => {
  // Sets the quota through the browser's debugging protocol. Without a size the override is
  // lifted.
  const limitStorage = (quotaSize?: number): Promise<unknown> =>
    cdp().send('Storage.overrideQuotaForOrigin', { origin: location.origin, quotaSize })
  // The override holds for the whole origin, so it would also starve the tests that follow.
  afterEach(() => limitStorage())

  test('older files make room, and when there are none the cache only stops growing', async () => {
    const heard: BlockCacheError[] = []
    const stop = onBlockCacheError((error) => heard.push(error))
    const disk = tier()
    const [older, newer] = [createFile(uniqueId('older')), createFile(uniqueId('newer'))]
    const block = new Uint8Array(BLOCK_BYTES).fill(5)
    await disk.read(older.source, 0)
    await disk.store(older.source, 0, block)
    await disk.store(older.source, 1, block)
    const { usage } = await navigator.storage.estimate()
    // Half a block of room is left, so a block of the newer source fits only if something older
    // goes.
    await limitStorage(usage! + BLOCK_BYTES / 2)
    await disk.store(newer.source, 0, block)
    await disk.store(newer.source, 1, block)
    expect(await disk.read(newer.source, 0)).toEqual(block)
    // Making room is ordinary work and must not reach the listeners.
    expect(heard).toEqual([])
    // With a quota of one byte there is no room to be won.
    await limitStorage(1)
    disk.noteUse(newer.source.id)
    await disk.store(newer.source, 2, new Uint8Array(402_848))
    await disk.store(newer.source, 2, new Uint8Array(402_848))
    // Two stores, one report: the kind 'disk-full' is told once per page, so no earlier test here
    // may have caused it.
    expect(heard.map(({ code }) => code)).toEqual(['disk-full'])
    // What was stored before the disk was full can still be read.
    expect(await disk.read(newer.source, 1)).toEqual(block)
    stop()
  })
})

test('without a worker every read goes to the file, and the failure is told once', async () => {
  const heard: string[] = []
  const stop = onBlockCacheError(({ message }) => heard.push(message))
  const disk = tier({
    // Throws at the start of the worker, as a browser that refuses workers would.
    startWorker: () => {
      throw new Error('Worker is unavailable')
    },
  })
  const { source } = createFile(uniqueId('plain'))
  // Undefined sends the caller to the source; the read itself does not reject.
  expect(await disk.read(source, 0)).toBeUndefined()
  expect(await disk.read(source, 1)).toBeUndefined()
  await disk.store(source, 0, new Uint8Array(BLOCK_BYTES))
  expect([disk.hasWorker, disk.hasFailed]).toEqual([false, true])
  // The reads and the store after the failure add no message. No source is named, as the failure
  // belongs to the worker.
  expect(heard).toEqual(['Block cache worker failed: Worker is unavailable'])
  stop()
})
