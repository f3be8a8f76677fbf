import type { ByteRange } from '../byte-source.ts'
import { reconsiderReads } from '../source-reads.ts'
import type { SourceReadOptions } from '../source-reads.ts'
import { storageTrace } from '../storage-trace.ts'
import type { DiskTier, SizedSource } from './disk-tier.ts'
import {
  BLOCK_BYTES,
  blockKey,
  isInMemory,
  keepMemoryBlock,
  takeMemoryBlock,
} from './memory-blocks.ts'

type ReadFromSource = (
  source: SizedSource,
  range: ByteRange,
  options: SourceReadOptions,
) => Promise<Uint8Array>

type Waiter = SourceReadOptions & {
  resolve: (blocks: Uint8Array[]) => void
  reject: (reason: unknown) => void
}

/** Neighbouring blocks of a source. */
export type Run = { first: number; count: number }

type Download = Run & { controller: AbortController; hasStarted: boolean; waiters: Set<Waiter> }

/** Gives the blocks of a source. A block is downloaded once, for as long as somebody waits for it. */
export type BlockDownloads = {
  acquire(source: SizedSource, block: number, options: SourceReadOptions): Promise<Uint8Array>
  /**
   * Lets blocks that are about to be acquired come with one request, unless some are there already:
   * a file that is read from end to end would otherwise need thousands.
   */
  combine(source: SizedSource, run: Run): void
}

const blocksOf = ({ first, count }: Run): number[] =>
  Array.from({ length: count }, (_, index) => first + index)

export const createBlockDownloads = (
  disk: DiskTier,
  readFromSource: ReadFromSource,
): BlockDownloads => {
  const downloads = new Map<string, Download>()

  const lookUpOnDisk = async (
    source: SizedSource,
    block: number,
  ): Promise<Uint8Array | undefined> => {
    const askedAt = performance.now()
    const bytes = await disk.read(source, block)
    if (disk.hasWorker) {
      const ms = Math.round(performance.now() - askedAt)
      storageTrace.DISK_LOOKUP({ sourceId: source.id, block, hit: bytes !== undefined, ms })
    }
    return bytes
  }

  const readRun = async (
    source: SizedSource,
    { first, count }: Run,
    options: SourceReadOptions,
  ): Promise<Uint8Array[]> => {
    const offset = first * BLOCK_BYTES
    const length = Math.min(count * BLOCK_BYTES, source.size - offset)
    const bytes = await readFromSource(source, { offset, length }, options)
    options.signal?.throwIfAborted()
    if (bytes.length !== length) {
      throw new Error(
        `Source ${source.id} returned ${bytes.length} bytes for a ${length}-byte block`,
      )
    }
    return blocksOf({ first, count }).map((block, index) => {
      const part = bytes.subarray(index * BLOCK_BYTES, (index + 1) * BLOCK_BYTES)
      keepMemoryBlock(blockKey(source.id, block), part)
      void disk.store(source, block, part)
      return part
    })
  }

  const fetchRun = async (source: SizedSource, download: Download): Promise<Uint8Array[]> => {
    const { signal } = download.controller
    const started = (): void => {
      if (download.hasStarted) return
      download.hasStarted = true
      for (const waiter of download.waiters) waiter.started?.()
    }
    const dueIn = (): number =>
      Math.min(...[...download.waiters].map((waiter) => waiter.dueIn?.() ?? Infinity))
    const options = { signal, dueIn, started }
    const blocks = blocksOf(download)
    const stored = await Promise.all(blocks.map((block) => lookUpOnDisk(source, block)))
    signal.throwIfAborted()
    if (!stored.some(Boolean)) return readRun(source, download, options)
    const parts = stored.map(async (bytes, index) => {
      const block = blocks[index]!
      if (!bytes) return (await readRun(source, { first: block, count: 1 }, options))[0]!
      keepMemoryBlock(blockKey(source.id, block), bytes)
      started()
      return bytes
    })
    return Promise.all(parts)
  }

  const startDownload = (source: SizedSource, run: Run): Download => {
    const controller = new AbortController()
    const download: Download = { ...run, controller, hasStarted: false, waiters: new Set() }
    const keys = blocksOf(run).map((block) => blockKey(source.id, block))
    for (const key of keys) downloads.set(key, download)
    const settle = (tell: (waiter: Waiter) => void): void => {
      for (const key of keys) if (downloads.get(key) === download) downloads.delete(key)
      for (const waiter of download.waiters) tell(waiter)
    }
    controller.signal.addEventListener('abort', () => {
      settle(({ reject }) => reject(controller.signal.reason))
    })
    fetchRun(source, download).then(
      (blocks) => settle(({ resolve }) => resolve(blocks)),
      (error: unknown) => settle(({ reject }) => reject(error)),
    )
    return download
  }

  const join = (key: string, download: Download, options: SourceReadOptions) =>
    new Promise<Uint8Array[]>((resolve, reject) => {
      const { signal, started } = options
      const leave = (): void => {
        signal?.removeEventListener('abort', giveUp)
        download.waiters.delete(waiter)
      }
      const giveUp = (): void => {
        leave()
        reject(signal?.reason)
        if (download.waiters.size > 0 || downloads.get(key) !== download) return
        const message = 'Block read has no remaining consumers'
        download.controller.abort(new DOMException(message, 'AbortError'))
      }
      const waiter: Waiter = {
        ...options,
        resolve: (blocks) => {
          leave()
          resolve(blocks)
        },
        reject: (reason) => {
          leave()
          reject(reason)
        },
      }
      download.waiters.add(waiter)
      signal?.addEventListener('abort', giveUp)
      if (download.hasStarted) started?.()
      reconsiderReads()
    })

  return {
    async acquire(source, block, options) {
      const key = blockKey(source.id, block)
      const held = takeMemoryBlock(key)
      if (held) {
        options.started?.()
        return held
      }
      const download = downloads.get(key) ?? startDownload(source, { first: block, count: 1 })
      return (await join(key, download, options))[block - download.first]!
    },
    combine(source, run) {
      const keys = blocksOf(run).map((block) => blockKey(source.id, block))
      const areMissing = !keys.some((key) => isInMemory(key) || downloads.has(key))
      if (areMissing) startDownload(source, run)
    },
  }
}
