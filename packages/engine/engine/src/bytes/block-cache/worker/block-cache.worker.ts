/*
 * Answers each request for the cache's files with one reply and commits written blocks later, in
 * batches. Requests are told apart by their type, and whatever a handler throws becomes an error
 * reply with the request's id. All of them share the shelf of sources and the uncommitted writes.
 * After each reply a commit is set for 100 ms later if writes are waiting, and the next scan, read
 * or write puts it off.
 */
import { UNASKED } from '../messages.ts'
import type {
  BlockCacheReply,
  BlockCacheRequest,
  CleanupRequest,
  ReadRequest,
  WriteRequest,
} from '../messages.ts'
import { openDirectory } from './cache-directory.ts'
import { isOutOfSpace } from './checked-file.ts'
import { deleteUnderLock, listSources } from './listing.ts'
import { readBlock } from './open-source.ts'
import { createSourceShelf } from './source-shelf.ts'
import { createUncommittedWrites } from './uncommitted-writes.ts'

/** Owns the cache's files: synchronous access to them exists only outside the page's thread. */

const COMMIT_DELAY_MS = 100

const worker = globalThis as unknown as DedicatedWorkerGlobalScope
const writes = createUncommittedWrites()
const shelf = createSourceShelf(writes)
let commitTimer: ReturnType<typeof setTimeout> | undefined

/**
 * The name is sent by itself, as the page makes it the error's code, and again within the message,
 * so that the text alone still tells the kind of error.
 */
const errorReply = (id: number, error: unknown): BlockCacheReply => {
  const isError = error instanceof Error || error instanceof DOMException
  return {
    id,
    type: 'error',
    name: isError ? error.name : 'Error',
    message: isError ? `${error.name}: ${error.message}` : String(error),
  }
}

const scan = async (id: number, namespace: string): Promise<BlockCacheReply> => {
  const directory = await openDirectory(namespace, true)
  return { id, type: 'scan', sources: await listSources(directory!, namespace, shelf) }
}

const read = async (request: ReadRequest): Promise<BlockCacheReply> => {
  const source = await shelf.open(request, false)
  if (source === 'held') return { id: request.id, type: 'held' }
  // Without a source each block goes back without bytes, which the page takes as a miss.
  const blocks = request.blockIndices.map((blockIndex) => ({
    blockIndex,
    bytes: source && readBlock(source, blockIndex)?.buffer,
  }))
  return { id: request.id, type: 'read', blocks }
}

const write = async (request: WriteRequest): Promise<BlockCacheReply> => {
  const { id, blockIndex, bytes } = request
  try {
    const source = await shelf.open(request, true)
    if (source === 'held') return { id, type: 'held' }
    const added = source && writes.add(source, blockIndex, new Uint8Array(bytes))
    // `added` has three outcomes: undefined when nothing was stored, false when the block was
    // there before, true when it is new.
    return { id, type: 'write', stored: added !== undefined, isNew: Boolean(added) }
  } catch (error) {
    const failed = errorReply(id, error)
    // `errorReply` gives no other type; the second check only lets the compiler see that `message`
    // exists.
    if (!isOutOfSpace(error) || failed.type !== 'error') return failed
    return { id, type: 'full', message: failed.message }
  }
}

const cleanUp = async (request: CleanupRequest): Promise<BlockCacheReply> => {
  const { id, namespace, uses, deletes, releases } = request
  try {
    // Closing comes before deleting, because `deleteUnderLock` gives up on a file whose lock is
    // taken, even by this worker.
    await shelf.close(namespace, deletes, releases)
  } catch (error) {
    // A failed close does not end the cleanup, which still sends its own reply; hence the id that
    // answers no request.
    worker.postMessage(errorReply(UNASKED, error))
  }
  for (const { sourceId, lastUsed } of uses) await shelf.noteUse(namespace, sourceId, lastUsed)
  const kept: string[] = []
  const directory = deletes.length > 0 ? await openDirectory(namespace, true) : undefined
  for (const fileId of deletes) {
    if (await deleteUnderLock(directory!, namespace, fileId)) shelf.forgetStored(namespace, fileId)
    else kept.push(fileId)
  }
  return { id, type: 'cleanup', kept }
}

const answer = (request: BlockCacheRequest): Promise<BlockCacheReply> => {
  switch (request.type) {
    case 'scan':
      return scan(request.id, request.namespace)
    case 'read':
      return read(request)
    case 'write':
      return write(request)
    case 'cleanup':
      return cleanUp(request)
  }
}

const commitLater = (): void => {
  if (commitTimer !== undefined || !writes.areWaiting) return
  commitTimer = setTimeout(() => {
    // Cleared before the commit, so that `commitLater` can set a new timer even when this commit
    // throws.
    commitTimer = undefined
    try {
      writes.commit()
    } catch (error) {
      worker.postMessage(errorReply(UNASKED, error))
    }
  }, COMMIT_DELAY_MS)
}

const buffersOf = (reply: BlockCacheReply): ArrayBuffer[] =>
  reply.type === 'read' ? reply.blocks.flatMap(({ bytes }) => (bytes ? [bytes] : [])) : []

worker.addEventListener('message', ({ data }: MessageEvent<BlockCacheRequest>) => {
  // Trims come with every drawn picture; they must not keep putting the commit off.
  if (data.type !== 'cleanup') {
    clearTimeout(commitTimer)
    commitTimer = undefined
  }
  void answer(data)
    .catch((error: unknown) => errorReply(data.id, error))
    .then((reply) => {
      // The buffers are transferred, not copied, so the worker can no longer use them afterwards.
      worker.postMessage(reply, buffersOf(reply))
      commitLater()
    })
})
