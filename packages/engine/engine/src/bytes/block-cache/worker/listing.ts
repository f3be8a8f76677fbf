/*
 * Walks the directory's index files to list the cached sources, and deletes those whose index
 * cannot be parsed. A source that is open here is listed from the shelf, without reading its
 * files; one that was locked elsewhere when the walk began is left out. Deleting takes the
 * source's lock first, for the listing as for the worker's cleanup.
 */
import type { ListedSource } from '../messages.ts'
import { parseBlockIndex } from './block-index.ts'
import {
  INDEX_SUFFIX,
  lockNameOf,
  openSourceFiles,
  removeSourceFiles,
  takeLock,
} from './cache-directory.ts'
import type { SourceShelf } from './source-shelf.ts'

const heldLocks = async (): Promise<ReadonlySet<string>> => {
  const { held = [] } = await navigator.locks.query()
  return new Set(held.map(({ name }) => name ?? ''))
}

const bytesOf = async (handle: FileSystemFileHandle): Promise<Uint8Array> =>
  new Uint8Array(await (await handle.getFile()).arrayBuffer())

const readLastUsed = async (handle: FileSystemFileHandle | undefined): Promise<number> => {
  if (!handle) return 0
  const bytes = await bytesOf(handle)
  // A missing file or one of another length gives 0, the oldest possible use.
  return bytes.length === 8 ? new DataView(bytes.buffer).getFloat64(0, true) : 0
}

/** Undefined when the index is torn or of another making. */
const readListed = async (
  directory: FileSystemDirectoryHandle,
  fileId: string,
): Promise<ListedSource | undefined> => {
  const files = await openSourceFiles(directory, fileId, false)
  const index = files && parseBlockIndex(await bytesOf(files.index))
  return index && { fileId, stored: index.storedBytes, lastUsed: await readLastUsed(files.used) }
}

/** Whether the files are gone; a lock held by another page keeps them. */
export const deleteUnderLock = async (
  directory: FileSystemDirectoryHandle,
  namespace: string,
  fileId: string,
): Promise<boolean> => {
  const release = await takeLock(lockNameOf(namespace, fileId))
  if (!release) return false
  try {
    await removeSourceFiles(directory, fileId)
    return true
  } catch {
    // Any failure counts as not deleted, even a missing index file, which `removeSourceFiles` does
    // not forgive.
    return false
  } finally {
    release()
  }
}

/** Every source on disk that is open here or free; what is no valid source is deleted. */
export const listSources = async (
  directory: FileSystemDirectoryHandle,
  namespace: string,
  shelf: SourceShelf,
): Promise<ListedSource[]> => {
  // Taken once, before the walk. A lock may change hands after that, so a deletion still has to
  // take the lock itself.
  const held = await heldLocks()
  const listed: ListedSource[] = []
  const asOpened = (fileId: string): ListedSource | undefined => {
    const stored = shelf.storedAtOpening(namespace, fileId)
    return stored === undefined ? undefined : { fileId, stored, lastUsed: 0 }
  }
  for await (const name of directory.keys()) {
    if (!name.endsWith(INDEX_SUFFIX)) continue
    const fileId = name.slice(0, -INDEX_SUFFIX.length)
    // The shelf is asked before the locks, since the held ones include any that this worker has.
    const opened = asOpened(fileId)
    if (opened) listed.push(opened)
    if (opened || held.has(lockNameOf(namespace, fileId))) continue
    // The source may be opened here while its files are being read. If the read then throws, the
    // shelf is asked again, so that an open source is not taken for a broken one.
    const found = await readListed(directory, fileId).catch(() => asOpened(fileId))
    if (found) listed.push(found)
    else if (!(await deleteUnderLock(directory, namespace, fileId))) {
      // What could not be deleted stays listed, with no bytes.
      listed.push({ fileId, stored: 0, lastUsed: 0 })
    }
  }
  return listed
}
