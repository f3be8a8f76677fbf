import { randomUUID } from 'node:crypto'
import { open, rm } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'

import type { DesktopExportCreation, DesktopExportFileFailureCode } from '@kavrix/desktop-bridge'

import { fittingFileName, numberedPath } from './file-names.ts'

const MAX_UNUSED_NAME_ATTEMPTS = 1000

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

export class UnknownExportFileError extends Error {
  override readonly name = 'UnknownExportFileError'
  readonly id: string

  constructor(id: string) {
    super(`No export file is open with id ${id}`)
    this.id = id
  }
}

export type ExportFiles = {
  /** Empties a file that is there already. */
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

export const createExportFiles = (): ExportFiles => {
  const openFiles = new Map<string, { path: string; file: FileHandle }>()

  const record = (path: string, file: FileHandle): DesktopExportCreation => {
    const id = randomUUID()
    openFiles.set(id, { path, file })
    return { kind: 'created', file: { id, path } }
  }

  const openFileOf = (id: string): { path: string; file: FileHandle } => {
    const found = openFiles.get(id)
    if (!found) throw new UnknownExportFileError(id)
    return found
  }

  const close = async (id: string): Promise<{ path: string }> => {
    const { path, file } = openFileOf(id)
    openFiles.delete(id)
    await file.close()
    return { path }
  }

  const abort = async (id: string): Promise<void> => {
    const { path } = openFileOf(id)
    try {
      await close(id)
    } finally {
      // A full disk can refuse the last bytes only now.
      await rm(path, { force: true })
    }
  }

  return {
    async open(path) {
      try {
        return record(path, await open(path, 'w'))
      } catch (error) {
        return creationFailure(error)
      }
    },

    async openUnused(path) {
      const name = fittingFileName(basename(path), ` (${MAX_UNUSED_NAME_ATTEMPTS - 1})`)
      const firstPath = join(dirname(path), name)
      for (let attempt = 0; attempt < MAX_UNUSED_NAME_ATTEMPTS; attempt += 1) {
        const candidate = numberedPath(firstPath, attempt)
        try {
          return record(candidate, await open(candidate, 'wx'))
        } catch (error) {
          if (errnoOf(error) !== 'EEXIST') return creationFailure(error)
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
