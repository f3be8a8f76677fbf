/*
 * Reads, stores and evicts cached blocks through a worker, while the page keeps the byte totals.
 * Opening starts a scan at once, whose answer fills the accounting; reads and writes may be asked
 * before it arrives. A read that finds the file held by another page asks for it through the
 * handover and counts as a miss. Trimming turns the excess over the disk budget into deletes and
 * sends them in one cleanup with the uses and releases that have gathered.
 */
import { getDeviceBudgets } from '../../../device/index.ts'
import type { SizedSource } from '../../byte-source.ts'
import { BLOCK_BYTES } from '../memory-blocks.ts'
import { cacheFileId } from '../messages.ts'
import { createBlockWriter } from './block-writer.ts'
import type { BlockWriterOptions, StoreBlock } from './block-writer.ts'
import { cleanUp } from './clean-up.ts'
import { createFileHandover } from './file-handover.ts'
import { reportFailedRequest } from './worker-port.ts'
import type { Question } from './worker-port.ts'

export type OpenDisk = {
  readonly storedBytes: number
  read(source: SizedSource, block: number): Promise<Uint8Array | undefined>
  store: StoreBlock
  /** Brings the files back under the budget, the least recently used first. */
  trim(): void
}

/** The cache's files behind a worker that runs. */
export const openDisk = (options: Omit<BlockWriterOptions, 'handover'>): OpenDisk => {
  const { port, files } = options
  const handover = createFileHandover(port, files)
  let hasScanned = false

  const scan = async (): Promise<void> => {
    try {
      const { sources } = await port.ask({ type: 'scan' }, ['scan'])
      for (const { fileId, stored, lastUsed } of sources) files.add(fileId, stored, lastUsed)
    } catch (error) {
      reportFailedRequest(port, 'scan', undefined, error)
    }
    // Set after a failed scan too; otherwise `storedBytes` would stay 0 however much is stored
    // later.
    hasScanned = true
  }

  const read = async (source: SizedSource, block: number): Promise<Uint8Array | undefined> => {
    const fileId = cacheFileId(source.id)
    const address = { sourceId: source.id, size: source.size, blockSize: BLOCK_BYTES }
    const question: Question = { type: 'read', ...address, blockIndices: [block] }
    try {
      // Being busy keeps the file from being released to another page until this answer is in.
      const reply = await handover.whileBusy(fileId, () => port.ask(question, ['read', 'held']))
      if (reply.type === 'held') {
        handover.markHeld(fileId)
        return undefined
      }
      handover.markFree(fileId)
      const bytes = reply.blocks[0]?.bytes
      // A free file may still lack the block; the caller then gets undefined, as for a held file
      // or a failed read.
      return bytes && new Uint8Array(bytes)
    } catch (error) {
      reportFailedRequest(port, `read of blocks ${block}`, source.id, error)
      return undefined
    }
  }

  const trim = (): void => {
    const deletes: string[] = []
    let excess = files.total - getDeviceBudgets().disk.blockCache
    const evictable = excess > 0 ? files.evictable() : []
    // With 10 bytes stored, a budget of 7 and files of 2 bytes each, the excess goes 3, 1, -1, so
    // two files are deleted. It ends early when nothing more may be evicted.
    while (excess > 0 && evictable.length > 0) {
      const fileId = evictable.shift()!
      deletes.push(fileId)
      excess -= files.storedOf(fileId)
    }
    const releases = handover.takeReleasable()
    const uses = files.takeUses()
    if (deletes.length + releases.length + uses.length > 0) {
      void cleanUp(port, files, { deletes, uses, releases })
    }
  }

  void scan()
  return {
    get storedBytes() {
      return hasScanned ? files.total : 0
    },
    read,
    store: createBlockWriter({ ...options, handover }),
    trim,
  }
}
