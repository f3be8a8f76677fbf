import { getDeviceBudgets, reportStorageQuota } from '../../device/index.ts'
import type { ByteSource } from '../byte-source.ts'
import { BlockCacheError, reportBlockCacheError } from './block-cache-error.ts'
import { createDiskAccounting } from './disk-accounting.ts'
import { BLOCK_BYTES } from './memory-blocks.ts'
import { CACHE_NAMESPACE, cacheFileId } from './messages.ts'
import type { SourceUse } from './messages.ts'
import { createWorkerPort } from './worker-port.ts'
import type { Question, WorkerPort } from './worker-port.ts'

const READ_TIMEOUT_MS = 5000

export type SizedSource = ByteSource & { size: number }

export type DiskTierOptions = {
  startWorker: () => Worker
  estimateStorage: () => Promise<{ quota?: number }>
  /** Wall-clock time in ms. */
  now: () => number
}

/** The blocks on disk. Nothing here fails a read: what cannot be had counts as not stored. */
export type DiskTier = {
  /** False before the first use, too. */
  readonly hasWorker: boolean
  readonly hasFailed: boolean
  readonly storedBytes: number
  noteUse(sourceId: string): void
  read(source: SizedSource, block: number): Promise<Uint8Array | undefined>
  store(source: SizedSource, block: number, bytes: Uint8Array): Promise<void>
  trim(): void
}

type Cleanup = { deletes?: string[]; uses?: SourceUse[]; releases?: string[] }

export const createDiskTier = (options: DiskTierOptions): DiskTier => {
  const { startWorker, estimateStorage, now } = options
  const files = createDiskAccounting(now)
  /** Files whose lock another page holds. */
  const heldFiles = new Set<string>()
  const releaseRequests = new Set<string>()
  let channel: BroadcastChannel | undefined
  let port: WorkerPort | undefined
  let hasScanned = false
  let areWritesStopped = false
  let evictions = 0
  let writtenBytes = 0
  let quotaBytes: number | undefined

  const hasWorker = (): boolean => port !== undefined && !port.hasFailed
  const report = (operation: string, sourceId: string | undefined, error: unknown): void => {
    if (hasWorker()) reportBlockCacheError(operation, sourceId, error)
  }

  const cleanUp = async ({ deletes = [], uses = [], releases = [] }: Cleanup): Promise<boolean> => {
    const accounts = new Map(deletes.map((fileId) => [fileId, files.remove(fileId)]))
    const putBack = (kept: readonly string[]): void => {
      for (const fileId of kept) {
        const account = accounts.get(fileId)
        if (account) files.add(fileId, account.stored, account.lastUsed)
      }
    }
    try {
      const question: Question = { type: 'cleanup', uses, deletes, releases }
      const { kept } = await port!.ask(question, ['cleanup'])
      putBack(kept)
      return kept.length < deletes.length
    } catch (error) {
      putBack(deletes)
      report('cleanup', undefined, error)
      return false
    }
  }

  const takeReleasable = (): string[] => {
    const releasable = [...releaseRequests].filter(files.isIdle)
    for (const fileId of releasable) releaseRequests.delete(fileId)
    return releasable
  }

  const releaseIdleFiles = (): void => {
    if (!hasWorker()) return
    const releases = takeReleasable()
    if (releases.length > 0) void cleanUp({ releases })
  }

  const whileBusy = async <Result>(fileId: string, work: () => Promise<Result>) => {
    files.markBusy(fileId)
    try {
      return await work()
    } finally {
      if (files.markDone(fileId) && releaseRequests.has(fileId)) releaseIdleFiles()
    }
  }

  const markHeld = (fileId: string): void => {
    heldFiles.add(fileId)
    channel?.postMessage({ release: fileId })
  }

  const scan = async (): Promise<void> => {
    try {
      const { sources } = await port!.ask({ type: 'scan' }, ['scan'])
      for (const { fileId, stored, lastUsed } of sources) files.add(fileId, stored, lastUsed)
    } catch (error) {
      report('scan', undefined, error)
    }
    hasScanned = true
  }

  const listenForReleases = (): void => {
    channel = new BroadcastChannel(CACHE_NAMESPACE)
    channel.addEventListener('message', ({ data }: MessageEvent<{ release?: unknown } | null>) => {
      if (typeof data?.release !== 'string') return
      releaseRequests.add(data.release)
      releaseIdleFiles()
    })
  }

  const findQuota = async (): Promise<number> => {
    try {
      return (await estimateStorage()).quota ?? 0
    } catch {
      return 0
    }
  }

  const open = async (): Promise<void> => {
    quotaBytes = await findQuota()
    reportStorageQuota(quotaBytes)
    port = createWorkerPort({
      startWorker,
      report: (operation, error) => reportBlockCacheError(operation, undefined, error),
      readTimeoutMs: READ_TIMEOUT_MS,
    })
    if (!hasWorker()) return
    if (typeof BroadcastChannel !== 'undefined') listenForReleases()
    void scan()
  }
  let opening: Promise<void> | undefined
  const whenOpen = (): Promise<void> => (opening ??= open())

  const read = async (source: SizedSource, block: number): Promise<Uint8Array | undefined> => {
    await whenOpen()
    if (!hasWorker()) return undefined
    const fileId = cacheFileId(source.id)
    const address = { sourceId: source.id, size: source.size, blockSize: BLOCK_BYTES }
    const question: Question = { type: 'read', ...address, blockIndices: [block] }
    try {
      const reply = await whileBusy(fileId, () => port!.ask(question, ['read', 'held']))
      if (reply.type === 'held') {
        markHeld(fileId)
        return undefined
      }
      heldFiles.delete(fileId)
      const bytes = reply.blocks[0]?.bytes
      return bytes && new Uint8Array(bytes)
    } catch (error) {
      report(`read of blocks ${block}`, source.id, error)
      return undefined
    }
  }

  /** Makes room for a write that found none; false when nothing is left to delete. */
  const evictOne = async (): Promise<boolean> => {
    for (const fileId of files.evictable()) {
      if (files.isIdle(fileId) && (await cleanUp({ deletes: [fileId] }))) {
        evictions += 1
        return true
      }
    }
    return false
  }

  const stopWrites = (message: string, blockBytes: number): never => {
    areWritesStopped = true
    throw new BlockCacheError(
      `Block cache disk full: no space for a write and nothing left to evict (${message}); the session stops writing to the disk cache`,
      {
        code: 'disk-full',
        details: {
          quotaBytes: quotaBytes || null,
          cacheBytes: files.total - blockBytes,
          sessionBytes: writtenBytes,
        },
      },
    )
  }

  /** Says whether the disk now holds a block more. */
  const write = async (source: SizedSource, block: number, bytes: Uint8Array): Promise<boolean> => {
    const { id: sourceId, size } = source
    const fileId = cacheFileId(sourceId)
    for (;;) {
      const evictionsBefore = evictions
      const copy = bytes.slice().buffer
      const question: Question = {
        type: 'write',
        sourceId,
        size,
        blockSize: BLOCK_BYTES,
        blockIndex: block,
        bytes: copy,
      }
      const reply = await port!.ask(question, ['write', 'held', 'full'], [copy])
      if (reply.type === 'held') markHeld(fileId)
      if (reply.type !== 'full') return reply.type === 'write' && reply.isNew
      if (areWritesStopped) return false
      const hasRoom = evictions !== evictionsBefore || (await evictOne())
      if (!hasRoom) stopWrites(reply.message, bytes.length)
    }
  }

  const store = async (source: SizedSource, block: number, bytes: Uint8Array): Promise<void> => {
    const fileId = cacheFileId(source.id)
    if (!hasWorker() || areWritesStopped || heldFiles.has(fileId)) return
    files.add(fileId, bytes.length, now())
    let isAdded = false
    try {
      isAdded = await whileBusy(fileId, () => write(source, block, bytes))
    } catch (error) {
      report(`write of block ${block}`, source.id, error)
    }
    if (isAdded) writtenBytes += bytes.length
    else files.add(fileId, -bytes.length, 0)
  }

  const trim = (): void => {
    void whenOpen()
    if (!hasWorker()) return
    const deletes: string[] = []
    const budget = getDeviceBudgets().disk.blockCache
    let excess = files.total - budget
    const evictable = excess > 0 ? files.evictable() : []
    while (excess > 0 && evictable.length > 0) {
      const fileId = evictable.shift()!
      deletes.push(fileId)
      excess -= files.storedOf(fileId)
    }
    const releases = takeReleasable()
    const uses = files.takeUses()
    if (deletes.length + releases.length + uses.length > 0) {
      void cleanUp({ deletes, uses, releases })
    }
  }

  return {
    get hasWorker() {
      return hasWorker()
    },
    get hasFailed() {
      return port?.hasFailed ?? false
    },
    get storedBytes() {
      return hasScanned ? files.total : 0
    },
    noteUse: files.noteUse,
    read,
    store,
    trim,
  }
}
