/*
 * Keeps encoded entries as files in the browser's origin-private file system, with a table in
 * memory of their sizes and last uses. Reading and writing first wait for one shared scan that
 * fills the table from disk. A use changes the table at once and leaves its stamp pending. A trim
 * then chooses what to evict from the table alone, and writes stamps and deletes files in the
 * background. Failed file operations are logged, and callers go on as if there were no entry.
 */
import { getDeviceBudgets, registerCacheUsage } from '../../device/index.ts'
import { LAST_USE_OFFSET, lastUseOf, STAMP_BYTES } from './entry-format.ts'

/** The entries on disk, and a table of them that runs ahead of it. */

const DIRECTORY_NAME = 'kavrix-mp4-metadata'

/**
 * Only logged, with the original error as its cause; nothing here throws it.
 */
class VideoMetadataCacheError extends Error {
  override readonly name = 'VideoMetadataCacheError'
}

/** The cache never fails an open: whatever goes wrong is logged and the index is built anew. */
const logFailure = (message: string, cause: unknown): void => {
  console.error(new VideoMetadataCacheError(message, { cause }))
}

/**
 * Size in bytes, and last use in milliseconds as Date.now gives it.
 */
type TableEntry = { size: number; lastUse: number }

/**
 * Keyed by file name and not by cache key, because a scan sees only names and a digest cannot be
 * turned back.
 */
const table = new Map<string, TableEntry>()
/**
 * Holds the latest time for each name, so many uses between two trims cost one write.
 */
const pendingUses = new Map<string, number>()
/**
 * Holds promises, so that calls for the same key at the same time share one digest.
 */
const names = new Map<string, Promise<string>>()
/**
 * The same names once resolved, for takeExcess, which cannot wait for a promise.
 */
const knownNames = new Map<string, string>()
/**
 * Equals the sum of the sizes in the table; whatever changes the table must change this too.
 */
let totalBytes = 0
let opening: Promise<FileSystemDirectoryHandle | undefined> | undefined

registerCacheUsage('videoMetadata', 'disk', () => ({
  bytes: totalBytes,
  budget: getDeviceBudgets().disk.videoMetadata,
  entries: table.size,
}))

/**
 * Gives any key a name that is valid for a file and has a fixed length: 64 hex digits and the
 * ending.
 */
const digestName = async (key: string): Promise<string> => {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(key))
  const name = `${new Uint8Array(digest).toHex()}.bin`
  knownNames.set(key, name)
  return name
}

export const metadataFileName = (key: string): Promise<string> => {
  const name = names.get(key) ?? digestName(key)
  names.set(key, name)
  return name
}

const enter = (name: string, entry: TableEntry): void => {
  // Counts only the difference when the name is already there: 500 bytes in place of 300 add 200.
  totalBytes += entry.size - (table.get(name)?.size ?? 0)
  table.set(name, entry)
}

/**
 * A missing file is an ordinary cache miss, or one that was removed in the meantime, and is not
 * worth a log line.
 */
const isMissing = (error: unknown): boolean =>
  error instanceof DOMException && error.name === 'NotFoundError'

const scanEntry = async (directory: FileSystemDirectoryHandle, name: string): Promise<void> => {
  try {
    const file = await (await directory.getFileHandle(name)).getFile()
    const start = new Uint8Array(await file.slice(0, STAMP_BYTES).arrayBuffer())
    // A use recorded while the file was being read is newer than the stamp on disk, so it must not
    // be overwritten.
    if (!table.has(name)) enter(name, { size: file.size, lastUse: lastUseOf(start) })
  } catch (error) {
    if (!isMissing(error)) logFailure(`Video metadata entry ${name} could not be read`, error)
  }
}

const openAndScan = async (): Promise<FileSystemDirectoryHandle | undefined> => {
  // Without this file system the cache is off: reads give undefined and writes do nothing.
  if (typeof navigator === 'undefined' || !navigator.storage?.getDirectory) return undefined
  let directory: FileSystemDirectoryHandle
  try {
    const root = await navigator.storage.getDirectory()
    directory = await root.getDirectoryHandle(DIRECTORY_NAME, { create: true })
  } catch {
    return undefined
  }
  try {
    const scans: Promise<void>[] = []
    for await (const name of directory.keys()) scans.push(scanEntry(directory, name))
    await Promise.all(scans)
  } catch (error) {
    const message =
      'Video metadata directory could not be listed; only entries used this session are counted'
    // The directory is still returned, so reads and writes go on. Files that were not scanned are
    // missing from the total and cannot be evicted until they are used.
    logFailure(message, error)
  }
  return directory
}

const openMetadataDirectory = (): Promise<FileSystemDirectoryHandle | undefined> =>
  (opening ??= openAndScan())

/**
 * Does not count as a use; recordMetadataUse does that separately.
 */
export const readMetadataFile = async (key: string): Promise<Uint8Array | undefined> => {
  const directory = await openMetadataDirectory()
  const name = await metadataFileName(key)
  if (!directory) return undefined
  try {
    const file = await (await directory.getFileHandle(name)).getFile()
    return new Uint8Array(await file.arrayBuffer())
  } catch (error) {
    if (!isMissing(error)) logFailure(`Video metadata read of ${key} failed`, error)
    return undefined
  }
}

export const writeMetadataFile = async (
  key: string,
  bytes: Uint8Array<ArrayBuffer>,
): Promise<void> => {
  const directory = await openMetadataDirectory()
  if (!directory) return
  const name = await metadataFileName(key)
  try {
    const handle = await directory.getFileHandle(name, { create: true })
    const writable = await handle.createWritable()
    await writable.write(bytes)
    // The new content replaces the file only on close, so the table is updated after it and a
    // failed write leaves the table as it was.
    await writable.close()
    enter(name, { size: bytes.length, lastUse: Date.now() })
  } catch (error) {
    logFailure(`Video metadata write of ${key} failed`, error)
  }
}

/**
 * Only logs; the file and its table entry stay.
 */
export const logDamagedEntry = (key: string, error: unknown): void => {
  logFailure(`Video metadata entry of ${key} is damaged`, error)
}

/** `size` is that of the entry; its stamp reaches the disk with the next trim. */
export const recordMetadataUse = async (key: string, size: number): Promise<void> => {
  const name = await metadataFileName(key)
  const now = Date.now()
  enter(name, { size, lastUse: now })
  pendingUses.set(name, now)
}

const writeStamp = async (
  directory: FileSystemDirectoryHandle,
  name: string,
  time: number,
): Promise<void> => {
  try {
    // Without keepExistingData the file would start out empty, and all but the stamp would be
    // lost.
    const writable = await (
      await directory.getFileHandle(name)
    ).createWritable({ keepExistingData: true })
    await writable.write({
      type: 'write',
      position: LAST_USE_OFFSET,
      data: new Float64Array([time]),
    })
    await writable.close()
  } catch (error) {
    logFailure(`Video metadata use of ${name} could not be recorded`, error)
  }
}

const deleteEntry = async (
  directory: FileSystemDirectoryHandle,
  name: string,
  entry: TableEntry,
): Promise<void> => {
  try {
    await directory.removeEntry(name)
  } catch (error) {
    // The file is already gone, which is what was wanted.
    if (isMissing(error)) return
    // takeExcess has already dropped the entry, but its file still takes up space, so it is
    // counted again unless a newer entry has the name.
    if (!table.has(name)) enter(name, entry)
    logFailure(`Video metadata entry ${name} could not be deleted`, error)
  }
}

const takeExcess = (heldKeys: Iterable<string>): [string, TableEntry][] => {
  const budget = getDeviceBudgets().disk.videoMetadata
  const removed: [string, TableEntry][] = []
  if (totalBytes <= budget) return removed
  // A key whose name was never resolved maps to undefined, which matches no file.
  const held = new Set(Array.from(heldKeys, (key) => knownNames.get(key)))
  // Sorts a copy, so the loop can delete from the table. With a budget of 100 and sizes 50, 40 and
  // 30 from oldest to newest, the 50 goes, 70 remain and the loop stops.
  const oldestFirst = [...table].toSorted(([, a], [, b]) => a.lastUse - b.lastUse)
  for (const [name, entry] of oldestFirst) {
    if (totalBytes <= budget) break
    // Held entries still count towards the total, which can therefore stay above the budget.
    if (held.has(name)) continue
    table.delete(name)
    totalBytes -= entry.size
    removed.push([name, entry])
  }
  return removed
}

/** Entries of indexes that are held in memory stay. */
export const trimMetadataFiles = (heldKeys: Iterable<string>): void => {
  // Copied before the clear, so uses recorded from now on wait for the next trim.
  const stamps = [...pendingUses]
  pendingUses.clear()
  // Runs before anything is awaited, so a second trim right after this one does not choose the
  // same entries again.
  const removed = takeExcess(heldKeys)
  if (stamps.length + removed.length === 0) return
  void openMetadataDirectory().then(async (directory) => {
    if (!directory) return
    await Promise.all([
      ...stamps.map(([name, time]) => writeStamp(directory, name, time)),
      ...removed.map(([name, entry]) => deleteEntry(directory, name, entry)),
    ])
  })
}
