/*
 * Hashes files in one shared worker and matches its replies to callers by a running id. A request
 * is filed as pending before it is posted; a reply settles it, and a stop rejects those that are
 * left. Stopping also clears the worker, so a later hash starts a new one.
 */
import {
  type FileHashReply,
  hashFileContent,
  startFileHashWorker,
} from '../../../foundation/file-hashing/index.ts'

class FileHashError extends Error {
  override readonly name = 'FileHashError'
}

export type FileHasher = {
  hash: (file: Blob, onProgress?: (fraction: number) => void) => Promise<string>
  dispose: () => void
}

type PendingHash = {
  resolve: (contentHash: string) => void
  reject: (error: FileHashError) => void
  onProgress?: (fraction: number) => void
}

/** Hashes in a worker that starts on first use, and anew after a crash. */
export function createFileHasher(startWorker = startFileHashWorker): FileHasher {
  const pending = new Map<number, PendingHash>()
  let worker: Worker | undefined
  let nextId = 0

  function stop(reason: string): void {
    // A terminated worker sends no more replies, so its open requests must be rejected along with
    // it or their callers would wait for ever.
    worker?.terminate()
    worker = undefined
    for (const { reject } of pending.values()) reject(new FileHashError(reason))
    pending.clear()
  }

  function receive(reply: FileHashReply): void {
    const request = pending.get(reply.id)
    // Progress leaves the request pending; only a hash or an error closes it.
    if ('hashedFraction' in reply) return request?.onProgress?.(reply.hashedFraction)
    pending.delete(reply.id)
    if ('contentHash' in reply) request?.resolve(reply.contentHash)
    else request?.reject(new FileHashError(reply.error))
  }

  function runningWorker(): Worker {
    if (worker) return worker
    worker = startWorker()
    worker.addEventListener('message', ({ data }) => receive(data))
    worker.addEventListener('error', ({ message }) => stop(message))
    return worker
  }

  return {
    hash(file, onProgress) {
      // This path bypasses the pending map, so disposing does not reject it.
      if (typeof Worker === 'undefined') return hashFileContent(file, onProgress)
      return new Promise((resolve, reject) => {
        const id = nextId++
        pending.set(id, { resolve, reject, onProgress })
        runningWorker().postMessage({ id, file })
      })
    },
    dispose: () => stop('The hasher was disposed'),
  }
}
