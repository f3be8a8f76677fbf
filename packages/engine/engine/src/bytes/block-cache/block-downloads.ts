import type { ByteRange, SizedSource } from '../byte-source.ts'
import { reconsiderReads } from '../source-reads.ts'
import type { SourceReadOptions } from '../source-reads.ts'
import { storageTrace } from '../storage-trace.ts'
import type { DiskTier } from './disk/index.ts'
import { BLOCK_BYTES, blockKey, keepMemoryBlock, takeMemoryBlock } from './memory-blocks.ts'

type ReadFromSource = (
  source: SizedSource,
  range: ByteRange,
  options: SourceReadOptions,
) => Promise<Uint8Array>

type Waiter = SourceReadOptions & {
  resolve: (bytes: Uint8Array) => void
  reject: (reason: unknown) => void
}

type Download = { controller: AbortController; hasStarted: boolean; waiters: Set<Waiter> }

/** Gives the blocks of a source. A block is downloaded once, for as long as somebody waits for it. */
export type BlockDownloads = {
  acquire(source: SizedSource, block: number, options: SourceReadOptions): Promise<Uint8Array>
}

export const lookUpOnDisk = async (
  disk: DiskTier,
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

export const createBlockDownloads = (
  disk: DiskTier,
  readFromSource: ReadFromSource,
): BlockDownloads => {
  const downloads = new Map<string, Download>()

  const fetchBlock = async (
    source: SizedSource,
    block: number,
    download: Download,
  ): Promise<Uint8Array> => {
    const { signal } = download.controller
    const started = (): void => {
      download.hasStarted = true
      for (const waiter of download.waiters) waiter.started?.()
    }
    const key = blockKey(source.id, block)
    const stored = await lookUpOnDisk(disk, source, block)
    signal.throwIfAborted()
    if (stored) {
      keepMemoryBlock(key, stored)
      started()
      return stored
    }
    const offset = block * BLOCK_BYTES
    const length = Math.min(BLOCK_BYTES, source.size - offset)
    const dueIn = (): number =>
      Math.min(...[...download.waiters].map((waiter) => waiter.dueIn?.() ?? Infinity))
    const bytes = await readFromSource(source, { offset, length }, { signal, dueIn, started })
    signal.throwIfAborted()
    if (bytes.length !== length) {
      throw new Error(
        `Source ${source.id} returned ${bytes.length} bytes for a ${length}-byte block`,
      )
    }
    keepMemoryBlock(key, bytes)
    void disk.store(source, block, bytes)
    return bytes
  }

  const startDownload = (key: string, source: SizedSource, block: number): Download => {
    const controller = new AbortController()
    const download: Download = { controller, hasStarted: false, waiters: new Set() }
    downloads.set(key, download)
    const settle = (tell: (waiter: Waiter) => void): void => {
      if (downloads.get(key) === download) downloads.delete(key)
      for (const waiter of download.waiters) tell(waiter)
    }
    controller.signal.addEventListener('abort', () => {
      settle(({ reject }) => reject(controller.signal.reason))
    })
    fetchBlock(source, block, download).then(
      (bytes) => settle(({ resolve }) => resolve(bytes)),
      (error: unknown) => settle(({ reject }) => reject(error)),
    )
    return download
  }

  const join = (key: string, download: Download, options: SourceReadOptions) =>
    new Promise<Uint8Array>((resolve, reject) => {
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
        resolve: (bytes) => {
          leave()
          resolve(bytes)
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
      return join(key, downloads.get(key) ?? startDownload(key, source, block), options)
    },
  }
}
