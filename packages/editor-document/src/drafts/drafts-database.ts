const DATABASE = 'kavrix-editor-drafts'
const VERSION = 2
const STORE = 'drafts'

let connection: Promise<IDBDatabase> | undefined

/** Makes all the changes, or none when one of them fails. */
export async function changeDrafts(change: (drafts: IDBObjectStore) => void): Promise<void> {
  const transaction = (await connect()).transaction(STORE, 'readwrite')
  const done = completionOf(transaction)
  change(transaction.objectStore(STORE))
  // A page that goes away takes every transaction with it that it has not committed itself.
  transaction.commit()
  await done
}

export async function readDrafts(range: IDBKeyRange): Promise<unknown[]> {
  const transaction = (await connect()).transaction(STORE, 'readonly')
  return resultOf(transaction.objectStore(STORE).getAll(range))
}

function connect(): Promise<IDBDatabase> {
  connection ??= open().catch((error: unknown) => {
    connection = undefined
    throw error
  })
  return connection
}

async function open(): Promise<IDBDatabase> {
  const request = indexedDB.open(DATABASE, VERSION)
  request.addEventListener('upgradeneeded', () => {
    const { result } = request
    // Drafts of an older version are in a form that nobody reads any more.
    if (result.objectStoreNames.contains(STORE)) result.deleteObjectStore(STORE)
    result.createObjectStore(STORE)
  })
  const database = await resultOf(request)
  const forget = () => {
    database.close()
    connection = undefined
  }
  database.addEventListener('versionchange', forget)
  database.addEventListener('close', forget)
  return database
}

function resultOf<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.addEventListener('success', () => resolve(request.result))
    request.addEventListener('error', () => reject(failureOf(request)))
  })
}

function completionOf(transaction: IDBTransaction): Promise<void> {
  return new Promise((resolve, reject) => {
    transaction.addEventListener('complete', () => resolve())
    transaction.addEventListener('abort', () => reject(failureOf(transaction)))
  })
}

function failureOf({ error }: { error: DOMException | null }): Error {
  return error ?? new Error('IndexedDB request failed')
}
