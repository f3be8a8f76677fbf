import { existsSync, renameSync } from 'node:fs'
import { appendFile, mkdir, readdir, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'

import { hashFile } from './file-hash.ts'
import { numberedPath } from './file-names.ts'

const PARTIAL_NAME = /^\.[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}\.partial$/

/** Applications with other data folders share this one, and may be writing to it. */
const CUT_OFF_AFTER_MS = 86_400_000 // 24 hours

type RecordingPiece = { id: string; name: string; position: number; isLast: boolean }

export type Recordings = {
  /** Pieces come in order; the last one gives the path of the whole file. */
  write(piece: RecordingPiece, bytes: Uint8Array): Promise<string | undefined>
  /** Removes what is left of recordings whose page ended before their last piece. */
  removeCutOff(): Promise<void>
}

/** A recording that got no further is sent again when the person tries again. */
const isSavedAs = async (path: string, partialPath: string): Promise<boolean> => {
  const sizes = await Promise.all([path, partialPath].map((one) => stat(one).catch(() => null)))
  if (!sizes[0]?.isFile() || sizes[0].size !== sizes[1]?.size) return false
  return (await hashFile(path)) === (await hashFile(partialPath))
}

const moveToUnusedPath = async (from: string, wanted: string): Promise<string> => {
  for (let attempt = 0; ; attempt++) {
    const path = numberedPath(wanted, attempt)
    if (await isSavedAs(path, from)) {
      await rm(from)
      return path
    }
    // Without a pause between looking and moving, so that two recordings never take one name.
    if (existsSync(path)) continue
    renameSync(from, path)
    return path
  }
}

export const createRecordings = (directory: string): Recordings => ({
  async write({ id, name, position, isLast }, bytes) {
    const partialPath = join(directory, `.${id}.partial`)
    await mkdir(directory, { recursive: true })
    try {
      await appendFile(partialPath, bytes, { flush: isLast })
      if ((await stat(partialPath)).size !== position + bytes.length) {
        throw new Error(`A piece of ${name} came out of order`)
      }
      return isLast ? await moveToUnusedPath(partialPath, join(directory, name)) : undefined
    } catch (error) {
      await rm(partialPath, { force: true })
      throw error
    }
  },
  async removeCutOff() {
    const names = await readdir(directory).catch(() => [])
    for (const name of names.filter((one) => PARTIAL_NAME.test(one))) {
      const path = join(directory, name)
      const writtenAt = (await stat(path).catch(() => null))?.mtimeMs ?? Number.NaN
      if (Date.now() - writtenAt > CUT_OFF_AFTER_MS) await rm(path, { force: true })
    }
  },
})
