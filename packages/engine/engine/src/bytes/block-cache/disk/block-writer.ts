import type { SizedSource } from '../../byte-source.ts'
import { BlockCacheError } from '../block-cache-error.ts'
import { BLOCK_BYTES } from '../memory-blocks.ts'
import { cacheFileId } from '../messages.ts'
import { cleanUp } from './clean-up.ts'
import type { DiskAccounting } from './disk-accounting.ts'
import type { FileHandover } from './file-handover.ts'
import { reportFailedRequest } from './worker-port.ts'
import type { Question, WorkerPort } from './worker-port.ts'

export type BlockWriterOptions = {
  port: WorkerPort
  files: DiskAccounting
  handover: FileHandover
  /** 0 where the browser does not tell. */
  quotaBytes: number
  /** Wall-clock time in ms. */
  now: () => number
}

export type StoreBlock = (source: SizedSource, block: number, bytes: Uint8Array) => Promise<void>

/** Stores blocks until the disk is full and nothing is left to delete. */
export const createBlockWriter = (options: BlockWriterOptions): StoreBlock => {
  const { port, files, handover, quotaBytes, now } = options
  let areWritesStopped = false
  let evictions = 0
  let writtenBytes = 0

  /** Makes room for a write that found none; false when nothing is left to delete. */
  const evictOne = async (): Promise<boolean> => {
    for (const fileId of files.evictable()) {
      if (files.isIdle(fileId) && (await cleanUp(port, files, { deletes: [fileId] }))) {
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
    const address = { sourceId: source.id, size: source.size, blockSize: BLOCK_BYTES }
    for (;;) {
      const evictionsBefore = evictions
      const copy = bytes.slice().buffer
      const question: Question = { type: 'write', ...address, blockIndex: block, bytes: copy }
      const reply = await port.ask(question, ['write', 'held', 'full'], [copy])
      if (reply.type === 'held') handover.markHeld(cacheFileId(source.id))
      if (reply.type !== 'full') return reply.type === 'write' && reply.isNew
      if (areWritesStopped) return false
      const hasRoom = evictions !== evictionsBefore || (await evictOne())
      if (!hasRoom) stopWrites(reply.message, bytes.length)
    }
  }

  return async (source, block, bytes) => {
    const fileId = cacheFileId(source.id)
    if (areWritesStopped || handover.isHeld(fileId)) return
    files.add(fileId, bytes.length, now())
    let isAdded = false
    try {
      isAdded = await handover.whileBusy(fileId, () => write(source, block, bytes))
    } catch (error) {
      reportFailedRequest(port, `write of block ${block}`, source.id, error)
    }
    if (isAdded) writtenBytes += bytes.length
    else files.add(fileId, -bytes.length, 0)
  }
}
