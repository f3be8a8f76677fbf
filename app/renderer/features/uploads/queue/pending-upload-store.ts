const DATABASE_NAME = 'kavrix-media-uploads'
const STORE_NAME = 'pending-uploads'
/** As long as the storage keeps a session. */
const LIFETIME_MS = 7 * 24 * 3_600_000

export type PendingUploadRecord = {
  contentHash: string
  mediaId: string
  sessionUri: string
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
  let opening: Promise<IDBDatabase> | undefined

  async function records(mode: IDBTransactionMode): Promise<IDBObjectStore> {
    // A failed opening is not kept: "Try again" must be able to succeed.
    opening ??= openDatabase().catch((error: unknown) => {
      opening = undefined
      throw error
    })
    return (await opening).transaction(STORE_NAME, mode).objectStore(STORE_NAME)
  }

  const remove = async (contentHash: string) =>
    resultOf((await records('readwrite')).delete(contentHash))

  async function list(): Promise<PendingUploadRecord[]> {
    const all = await resultOf<PendingUploadRecord[]>((await records('readonly')).getAll())
    const expired = all.filter(({ createdAt }) => now() - createdAt > LIFETIME_MS)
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

function openDatabase(): Promise<IDBDatabase> {
  const request = indexedDB.open(DATABASE_NAME, 1)
  request.onupgradeneeded = () =>
    request.result.createObjectStore(STORE_NAME, { keyPath: 'contentHash' })
  return resultOf(request)
}

function resultOf<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error ?? new Error('IndexedDB request failed'))
  })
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
