import type { SourceUse } from '../messages.ts'
import type { DiskAccounting } from './disk-accounting.ts'
import { reportFailedRequest } from './worker-port.ts'
import type { WorkerPort } from './worker-port.ts'

type Cleanup = { deletes?: string[]; uses?: SourceUse[]; releases?: string[] }

/** Says whether anything was deleted. What another page holds stays, and is accounted for again. */
export const cleanUp = async (
  port: WorkerPort,
  files: DiskAccounting,
  { deletes = [], uses = [], releases = [] }: Cleanup,
): Promise<boolean> => {
  const accounts = new Map(deletes.map((fileId) => [fileId, files.remove(fileId)]))
  const putBack = (kept: readonly string[]): void => {
    for (const fileId of kept) {
      const account = accounts.get(fileId)
      if (account) files.add(fileId, account.stored, account.lastUsed)
    }
  }
  try {
    const { kept } = await port.ask({ type: 'cleanup', uses, deletes, releases }, ['cleanup'])
    putBack(kept)
    return kept.length < deletes.length
  } catch (error) {
    putBack(deletes)
    reportFailedRequest(port, 'cleanup', undefined, error)
    return false
  }
}
