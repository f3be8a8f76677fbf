import { reportStorageQuota } from '../../../device/index.ts'
import { reportBlockCacheError } from '../block-cache-error.ts'
import { createDiskAccounting } from './disk-accounting.ts'
import { openDisk } from './open-disk.ts'
import type { OpenDisk } from './open-disk.ts'
import { createWorkerPort } from './worker-port.ts'
import type { WorkerPort } from './worker-port.ts'

const READ_TIMEOUT_MS = 5000

export type DiskTierOptions = {
  startWorker: () => Worker
  estimateStorage: () => Promise<{ quota?: number }>
  /** Wall-clock time in ms. */
  now: () => number
}

/** The blocks on disk. Nothing here fails a read: what cannot be had counts as not stored. */
export type DiskTier = OpenDisk & {
  /** False before the first use, too. */
  readonly hasWorker: boolean
  readonly hasFailed: boolean
  noteUse(sourceId: string): void
}

/** Starts its worker at the first use. */
export const createDiskTier = (options: DiskTierOptions): DiskTier => {
  const { startWorker, estimateStorage, now } = options
  const files = createDiskAccounting(now)
  let port: WorkerPort | undefined
  let disk: OpenDisk | undefined

  const findQuota = async (): Promise<number> => {
    try {
      return (await estimateStorage()).quota ?? 0
    } catch {
      return 0
    }
  }

  const open = async (): Promise<void> => {
    const quotaBytes = await findQuota()
    reportStorageQuota(quotaBytes)
    port = createWorkerPort({
      startWorker,
      report: (operation, error) => reportBlockCacheError(operation, undefined, error),
      readTimeoutMs: READ_TIMEOUT_MS,
    })
    if (!port.hasFailed) disk = openDisk({ port, files, quotaBytes, now })
  }
  let opening: Promise<void> | undefined
  const whenOpen = (): Promise<void> => (opening ??= open())

  const workingDisk = (): OpenDisk | undefined => (port?.hasFailed ? undefined : disk)

  return {
    get hasWorker() {
      return workingDisk() !== undefined
    },
    get hasFailed() {
      return port?.hasFailed ?? false
    },
    get storedBytes() {
      return disk?.storedBytes ?? 0
    },
    noteUse: files.noteUse,
    async read(source, block) {
      await whenOpen()
      return workingDisk()?.read(source, block)
    },
    async store(source, block, bytes) {
      await workingDisk()?.store(source, block, bytes)
    },
    trim() {
      void whenOpen()
      workingDisk()?.trim()
    },
  }
}
