/** Synchronous reads and writes that either did what was asked or throw. */

const FILE_ERROR_NAMES = [
  'FILE_ERROR_FAILED',
  'FILE_ERROR_IN_USE',
  'FILE_ERROR_EXISTS',
  'FILE_ERROR_NOT_FOUND',
  'FILE_ERROR_ACCESS_DENIED',
  'FILE_ERROR_TOO_MANY_OPENED',
  'FILE_ERROR_NO_MEMORY',
  'FILE_ERROR_NO_SPACE',
  'FILE_ERROR_NOT_A_DIRECTORY',
  'FILE_ERROR_INVALID_OPERATION',
  'FILE_ERROR_SECURITY',
  'FILE_ERROR_ABORT',
  'FILE_ERROR_NOT_A_FILE',
  'FILE_ERROR_NOT_EMPTY',
  'FILE_ERROR_INVALID_URL',
  'FILE_ERROR_IO',
]

/**
 * The eighth name above: 8 - 1 = index 7, `FILE_ERROR_NO_SPACE`.
 */
const NO_SPACE = -8

class CacheFileError extends Error {
  override readonly name = 'CacheFileError'
  readonly code: number

  constructor(code: number, message: string) {
    super(message)
    this.code = code
  }
}

export const isOutOfSpace = (error: unknown): boolean =>
  (error instanceof DOMException && error.name === 'QuotaExceededError') ||
  (error instanceof CacheFileError && error.code === NO_SPACE)

/** The platform reports a file error as 2^32 plus its negative number, in place of a byte count. */
const checkCount = (what: 'read' | 'write', count: number, expected: number, at: number): void => {
  if (count === expected) return
  // No true count exceeds the length of the buffer, so a larger one has to be an error number.
  if (count > expected) {
    // A count of 4,294,967,288 less 4,294,967,296 gives -8, which is `NO_SPACE`; `isOutOfSpace`
    // then recognises the error by this code.
    const code = count - 2 ** 32
    const name = FILE_ERROR_NAMES[-code - 1] ?? 'unknown'
    throw new CacheFileError(
      code,
      `Cache ${what} at ${at} failed with file error ${code} (${name}); the browser returned it as the count ${count}`,
    )
  }
  const outcome = what === 'read' ? `returned ${count}` : `wrote ${count}`
  // A short count fails as well. A read past the end of the file would otherwise pass off the
  // untouched zeros of the buffer as content.
  throw new Error(`Cache ${what} at ${at} ${outcome} bytes; expected ${expected}`)
}

/**
 * Any object with these methods will do, not only a real access handle.
 */
export type SyncFile = Pick<
  FileSystemSyncAccessHandle,
  'read' | 'write' | 'flush' | 'truncate' | 'getSize' | 'close'
>

export const readBytes = (file: SyncFile, at: number, length: number): Uint8Array<ArrayBuffer> => {
  const bytes = new Uint8Array(length)
  checkCount('read', file.read(bytes, { at }), length, at)
  return bytes
}

export const writeBytes = (file: SyncFile, at: number, bytes: Uint8Array<ArrayBuffer>): void => {
  checkCount('write', file.write(bytes, { at }), bytes.length, at)
}

/**
 * Eight bytes, little-endian, at the start of the file; `readLastUsed` in `listing.ts` relies on
 * this form and on the file holding nothing else.
 */
export const writeTime = (file: SyncFile, time: number): void => {
  const bytes = new Uint8Array(8)
  new DataView(bytes.buffer).setFloat64(0, time, true)
  writeBytes(file, 0, bytes)
}
