/*
 * Keeps one record per content hash for uploads that were begun, in IndexedDB where it exists and
 * otherwise in a map that lives only as long as the store object. In the IndexedDB variant reading
 * also tidies up: find goes through list, and list deletes expired records before it answers. The
 * map variant checks no age.
 */
import { openIndexedRecords, resultOf } from '../../../foundation/indexed-records/index.ts'

const DATABASE_NAME = 'kavrix-media-uploads'
const STORE_NAME = 'pending-uploads'
/** As long as the storage keeps a session. */
const LIFETIME_MS = 7 * 24 * 3_600_000

export type PendingUploadRecord = {
  contentHash: string
  mediaId: string
  /** Null while the upload waits for its turn. */
  sessionUri: string | null
  size: number
  name: string
  lastModified: number
  createdAt: number
  handle: FileSystemFileHandle | null
}

export type PendingUploadStore = {
  find: (contentHash: string) => Promise<PendingUploadRecord | null>
  save: (record: PendingUploadRecord) => Promise<void>
  remove: (contentHash: string) => Promise<void>
  list: () => Promise<PendingUploadRecord[]>
}

/** The started uploads, kept beyond the life of the page where the platform can. */
export function openPendingUploadStore(now = Date.now): PendingUploadStore {
  if (typeof indexedDB === 'undefined') return createMemoryStore()
  const records = openIndexedRecords(DATABASE_NAME, STORE_NAME, { keyPath: 'contentHash' })

  const remove = async (contentHash: string) =>
    resultOf((await records('readwrite')).delete(contentHash))

  async function list(): Promise<PendingUploadRecord[]> {
    const all = await resultOf<PendingUploadRecord[]>((await records('readonly')).getAll())
    // The comparison is strict. The lifetime is 604,800,000 ms, so a record of exactly that age is
    // kept and one a millisecond older is dropped.
    const expired = all.filter(({ createdAt }) => now() - createdAt > LIFETIME_MS)
    // The deletes are awaited, so an expired record is gone once list has answered. If one of them
    // rejects, list rejects too, and find with it.
    await Promise.all(expired.map(({ contentHash }) => remove(contentHash)))
    return all.filter((record) => !expired.includes(record))
  }

  return {
    list,
    remove,
    find: async (hash) => (await list()).find(({ contentHash }) => contentHash === hash) ?? null,
    save: async (record) => void (await resultOf((await records('readwrite')).put(record))),
  }
}

function createMemoryStore(): PendingUploadStore {
  const records = new Map<string, PendingUploadRecord>()
  return {
    find: async (contentHash) => records.get(contentHash) ?? null,
    save: async (record) => void records.set(record.contentHash, record),
    remove: async (contentHash) => void records.delete(contentHash),
    list: async () => [...records.values()],
  }
}
