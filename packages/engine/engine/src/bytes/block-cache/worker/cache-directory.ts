/** The three files of each source, and the lock that gives them to one page at a time. */

export const INDEX_SUFFIX = '.blocks.bin'
const PAYLOAD_SUFFIX = '.bytes.bin'
const USED_SUFFIX = '.used.bin'

export type SourceFileHandles = {
  payload: FileSystemFileHandle
  index: FileSystemFileHandle
  used?: FileSystemFileHandle
}

export const lockNameOf = (namespace: string, fileId: string): string => `${namespace}/${fileId}`

const isNotFound = (error: unknown): boolean =>
  error instanceof DOMException && error.name === 'NotFoundError'

const unlessMissing = async <Handle>(handle: Promise<Handle>): Promise<Handle | undefined> => {
  try {
    return await handle
  } catch (error) {
    if (isNotFound(error)) return undefined
    throw error
  }
}

export const openDirectory = async (
  namespace: string,
  create: boolean,
): Promise<FileSystemDirectoryHandle | undefined> => {
  const root = await navigator.storage.getDirectory()
  return unlessMissing(root.getDirectoryHandle(namespace, { create }))
}

/** Undefined when the source has no files and none are to be made. */
export const openSourceFiles = async (
  directory: FileSystemDirectoryHandle,
  fileId: string,
  create: boolean,
): Promise<SourceFileHandles | undefined> => {
  const handleOf = (suffix: string) =>
    unlessMissing(directory.getFileHandle(`${fileId}${suffix}`, { create }))
  const [payload, index, used] = await Promise.all(
    [PAYLOAD_SUFFIX, INDEX_SUFFIX, USED_SUFFIX].map(handleOf),
  )
  return payload && index ? { payload, index, used } : undefined
}

/** The index goes between the others: without it, what is left counts as nothing. */
export const removeSourceFiles = async (
  directory: FileSystemDirectoryHandle,
  fileId: string,
): Promise<void> => {
  await unlessMissing(directory.removeEntry(`${fileId}${PAYLOAD_SUFFIX}`))
  await directory.removeEntry(`${fileId}${INDEX_SUFFIX}`)
  await unlessMissing(directory.removeEntry(`${fileId}${USED_SUFFIX}`))
}

/** Resolves with the function that releases the lock, or with nothing when somebody holds it. */
export const takeLock = (name: string): Promise<(() => void) | undefined> =>
  new Promise((resolve, reject) => {
    navigator.locks
      .request(name, { ifAvailable: true }, (lock) => {
        if (!lock) {
          resolve(undefined)
          return undefined
        }
        return new Promise<void>((release) => resolve(release))
      })
      .catch(reject)
  })
