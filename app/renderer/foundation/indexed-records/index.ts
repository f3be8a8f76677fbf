/** The one store of an IndexedDB database, opened at its first use. */
export type IndexedRecords = (mode: IDBTransactionMode) => Promise<IDBObjectStore>

export function openIndexedRecords(
  databaseName: string,
  storeName: string,
  options?: IDBObjectStoreParameters,
): IndexedRecords {
  let opening: Promise<IDBDatabase> | undefined

  function open(): Promise<IDBDatabase> {
    const request = indexedDB.open(databaseName, 1)
    request.onupgradeneeded = () => request.result.createObjectStore(storeName, options)
    return resultOf(request)
  }

  return async (mode) => {
    // A failed opening is not kept: "Try again" must be able to succeed.
    opening ??= open().catch((error: unknown) => {
      opening = undefined
      throw error
    })
    return (await opening).transaction(storeName, mode).objectStore(storeName)
  }
}

export function resultOf<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error ?? new Error('IndexedDB request failed'))
  })
}
