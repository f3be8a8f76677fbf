import { randomUUID } from 'node:crypto'
import { lstat, open, rename, rm } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'

import type { DesktopExportCreation, DesktopExportFileFailureCode } from '@kavrix/desktop-bridge'

import { fittingFileName, numberedPath } from './file-names.ts'

const MAX_UNUSED_NAME_ATTEMPTS = 1000
const LONGEST_NUMBER = ` (${MAX_UNUSED_NAME_ATTEMPTS - 1})`
/** No video's ending, so that nobody takes what a crash leaves behind for their video. */
const UNFINISHED_ENDING = '.unfinished'

const FAILURE_CODES_BY_ERRNO: ReadonlyMap<string, DesktopExportFileFailureCode> = new Map([
  ['ENOENT', 'folder-not-found'],
  ['ENOTDIR', 'folder-not-found'],
  ['EACCES', 'permission-denied'],
  ['EPERM', 'permission-denied'],
  ['EROFS', 'permission-denied'],
  ['EISDIR', 'permission-denied'],
  ['ENOSPC', 'disk-full'],
  ['EDQUOT', 'disk-full'],
])

class UnknownExportFileError extends Error {
  override readonly name = 'UnknownExportFileError'
  readonly id: string

  constructor(id: string) {
    super(`No export file is open with id ${id}`)
    this.id = id
  }
}

export type ExportFiles = {
  /** Replaces a file that is there already, once the new one is closed. */
  open(path: string): Promise<DesktopExportCreation>
  /** Takes the first numbered name that is free. */
  openUnused(path: string): Promise<DesktopExportCreation>
  write(id: string, chunk: Uint8Array, position: number): Promise<void>
  close(id: string): Promise<{ path: string }>
  /** Closes the file and deletes it. */
  abort(id: string): Promise<void>
  hasOpenFiles(): boolean
  abortAll(): Promise<void>
}

type OpenFile = {
  path: string
  /** Where it lies until it is whole. */
  writtenPath: string
  mayReplace: boolean
  file: FileHandle
}

const errnoOf = (error: unknown): string | undefined =>
  error instanceof Error && 'code' in error && typeof error.code === 'string'
    ? error.code
    : undefined

const creationFailure = (error: unknown): DesktopExportCreation => ({
  kind: 'failed',
  failure: {
    code: FAILURE_CODES_BY_ERRNO.get(errnoOf(error) ?? '') ?? 'file-system-error',
    message: error instanceof Error ? error.message : String(error),
  },
})

const writeFully = async (file: FileHandle, chunk: Uint8Array, position: number): Promise<void> => {
  for (let written = 0; written < chunk.length;) {
    const rest = chunk.length - written
    const { bytesWritten } = await file.write(chunk, written, rest, position + written)
    written += bytesWritten
  }
}

const isTaken = (path: string): Promise<boolean> =>
  lstat(path).then(
    () => true,
    () => false,
  )

/** A long name is cut in its middle, since numbered names differ only at their end. */
const unfinishedPathOf = (path: string): string => {
  const name = basename(path)
  const ending = name.slice(-`${LONGEST_NUMBER}.mp4`.length) + UNFINISHED_ENDING
  return join(dirname(path), fittingFileName(name + UNFINISHED_ENDING, '', ending))
}

/** Fails for a folder, or a file that may not be changed. */
const checkReplaceable = async (path: string): Promise<void> => {
  try {
    await (await open(path, 'r+')).close()
  } catch (error) {
    if (errnoOf(error) !== 'ENOENT') throw error
  }
}

/** Another program may have taken the name during a download. */
const freePathLike = async (path: string): Promise<string> => {
  let attempt = 0
  while (await isTaken(numberedPath(path, attempt))) attempt += 1
  return numberedPath(path, attempt)
}

export const createExportFiles = (): ExportFiles => {
  const openFiles = new Map<string, OpenFile>()
  /** Every other unfinished file was left by a crash. */
  const writtenPaths = new Set<string>()

  const start = async (path: string, mayReplace: boolean): Promise<DesktopExportCreation> => {
    const writtenPath = unfinishedPathOf(path)
    writtenPaths.add(writtenPath)
    try {
      await rm(writtenPath, { force: true })
      const file = await open(writtenPath, 'wx')
      const id = randomUUID()
      openFiles.set(id, { path, writtenPath, mayReplace, file })
      return { kind: 'created', file: { id, path } }
    } catch (error) {
      writtenPaths.delete(writtenPath)
      throw error
    }
  }

  const openFileOf = (id: string): OpenFile => {
    const found = openFiles.get(id)
    if (!found) throw new UnknownExportFileError(id)
    return found
  }

  const endWriting = async (id: string): Promise<void> => {
    const { file } = openFileOf(id)
    openFiles.delete(id)
    await file.close()
  }

  const close = async (id: string): Promise<{ path: string }> => {
    const { path: wanted, writtenPath, mayReplace, file } = openFileOf(id)
    // A power cut after the renaming must not leave a hollow file under the video's name.
    await file.sync()
    await file.close()
    const path = mayReplace ? wanted : await freePathLike(wanted)
    await rename(writtenPath, path)
    writtenPaths.delete(writtenPath)
    // Only now: a file that could not take its name is still there to be given up.
    openFiles.delete(id)
    return { path }
  }

  const abort = async (id: string): Promise<void> => {
    const { writtenPath } = openFileOf(id)
    try {
      await endWriting(id)
    } finally {
      // A full disk can refuse the last bytes only now.
      await rm(writtenPath, { force: true })
      writtenPaths.delete(writtenPath)
    }
  }

  /** Two exports into one file would mix. The person has agreed to replace what is there. */
  const giveUpEarlierExportTo = async (path: string): Promise<void> => {
    for (const [id, earlier] of openFiles) if (earlier.path === path) await abort(id)
  }

  return {
    async open(path) {
      try {
        await giveUpEarlierExportTo(path)
        await checkReplaceable(path)
        return await start(path, true)
      } catch (error) {
        return creationFailure(error)
      }
    },

    async openUnused(path) {
      const name = fittingFileName(basename(path), LONGEST_NUMBER)
      const firstPath = join(dirname(path), name)
      for (let attempt = 0; attempt < MAX_UNUSED_NAME_ATTEMPTS; attempt += 1) {
        try {
          const candidate = numberedPath(firstPath, attempt)
          const isFree = !(await isTaken(candidate))
          if (isFree && !writtenPaths.has(unfinishedPathOf(candidate))) {
            return await start(candidate, false)
          }
        } catch (error) {
          return creationFailure(error)
        }
      }
      return creationFailure(new Error(`Every numbered name for ${path} is taken`))
    },

    async write(id, chunk, position) {
      await writeFully(openFileOf(id).file, chunk, position)
    },

    close,
    abort,
    hasOpenFiles: () => openFiles.size > 0,

    async abortAll() {
      const results = await Promise.allSettled([...openFiles.keys()].map(abort))
      for (const result of results) if (result.status === 'rejected') throw result.reason
    },
  }
}
