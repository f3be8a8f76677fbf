import { CACHE_NAMESPACE } from '../messages.ts'
import { cleanUp } from './clean-up.ts'
import type { DiskAccounting } from './disk-accounting.ts'
import type { WorkerPort } from './worker-port.ts'

/**
 * A file belongs to one page at a time. Whoever finds it held asks for it, and its holder lets go as
 * soon as nothing is in flight for it.
 */
export type FileHandover = {
  /** Another page holds the file; asks for it. */
  markHeld(fileId: string): void
  markFree(fileId: string): void
  isHeld(fileId: string): boolean
  whileBusy<Result>(fileId: string, work: () => Promise<Result>): Promise<Result>
  /** The idle files that other pages asked for, each given once. */
  takeReleasable(): string[]
}

export const createFileHandover = (port: WorkerPort, files: DiskAccounting): FileHandover => {
  const heldFiles = new Set<string>()
  const releaseRequests = new Set<string>()
  const channel =
    typeof BroadcastChannel === 'undefined' ? undefined : new BroadcastChannel(CACHE_NAMESPACE)

  const takeReleasable = (): string[] => {
    const releasable = [...releaseRequests].filter(files.isIdle)
    for (const fileId of releasable) releaseRequests.delete(fileId)
    return releasable
  }

  const releaseIdleFiles = (): void => {
    if (port.hasFailed) return
    const releases = takeReleasable()
    if (releases.length > 0) void cleanUp(port, files, { releases })
  }

  channel?.addEventListener('message', ({ data }: MessageEvent<{ release?: unknown } | null>) => {
    if (typeof data?.release !== 'string') return
    releaseRequests.add(data.release)
    releaseIdleFiles()
  })

  return {
    markHeld(fileId) {
      heldFiles.add(fileId)
      channel?.postMessage({ release: fileId })
    },
    markFree: (fileId) => void heldFiles.delete(fileId),
    isHeld: (fileId) => heldFiles.has(fileId),
    async whileBusy(fileId, work) {
      files.markBusy(fileId)
      try {
        return await work()
      } finally {
        if (files.markDone(fileId) && releaseRequests.has(fileId)) releaseIdleFiles()
      }
    },
    takeReleasable,
  }
}
