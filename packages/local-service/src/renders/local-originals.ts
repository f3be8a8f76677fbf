import { readFile, stat } from 'node:fs/promises'
import { join } from 'node:path'

import { type Fields, isFields, recordsOf } from '../server/fields.ts'
import { parseJson } from '../server/request.ts'

export type LocalFile = { hash: string; path: string; sizeBytes: number; contentType: string }

/** The file that an uploaded copy with this hash was made from, while this computer has it unchanged. */
export type FindOriginal = (copyHash: string | null) => Promise<LocalFile | undefined>

export const NO_ORIGINALS: FindOriginal = async () => undefined

/** Reads the application's own lists, which it changes while it runs. */
export async function openOriginals(userDataFolder: string | undefined): Promise<FindOriginal> {
  if (userDataFolder === undefined) return NO_ORIGINALS
  const read = async (name: string): Promise<Fields> => {
    const text = await readFile(join(userDataFolder, name), 'utf8').catch(() => '')
    const value = parseJson(text)
    return isFields(value) ? value : {}
  }
  const [{ copies, origins }, { entries }] = await Promise.all([
    read('upload-copies.json'),
    read('media-registry.json'),
  ])
  const links = [
    ...recordsOf(copies).map(({ hash, original }) => ({ copyHash: hash, original })),
    ...recordsOf(origins),
  ]
  const files = new Map(recordsOf(entries).map((entry) => [entry.hash, fileOf(entry)]))

  return async (copyHash) => {
    for (const { copyHash: hash, original } of links) {
      const file = hash === copyHash && isFields(original) && files.get(original.hash)
      if (file && (await isUnchanged(file))) return file
    }
    return undefined
  }
}

function fileOf({ hash, path, sizeBytes, mimeType }: Fields): LocalFile | undefined {
  const isWhole =
    typeof hash === 'string' &&
    typeof path === 'string' &&
    typeof sizeBytes === 'number' &&
    typeof mimeType === 'string'
  return isWhole ? { hash, path, sizeBytes, contentType: mimeType } : undefined
}

async function isUnchanged({ path, sizeBytes }: LocalFile): Promise<boolean> {
  const found = await stat(path).catch(() => undefined)
  return found?.isFile() === true && found.size === sizeBytes
}
