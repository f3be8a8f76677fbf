import { randomUUID } from 'node:crypto'
import { createWriteStream } from 'node:fs'
import { copyFile, mkdir, rename, rm, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { type Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'

import type { RecordStore } from '../store/record-store.ts'

export type StoredObject = {
  /** Bucket and key, joined by a slash. */
  path: string
  /** A name of our own making: what a caller names never becomes a path on this computer. */
  file: string
  contentType: string
  sizeBytes: number
}

export type ObjectStore = {
  get: (path: string) => StoredObject | undefined
  fileOf: (object: StoredObject) => string
  putText: (path: string, contentType: string, text: string) => Promise<StoredObject>
  putStream: (path: string, contentType: string, bytes: Readable) => Promise<StoredObject>
  /** Takes over a file of this computer, by moving or by copying it. */
  adopt: (
    path: string,
    contentType: string,
    source: string,
    keep: 'move' | 'copy',
  ) => Promise<StoredObject>
  remove: (path: string) => Promise<void>
  /** Removes every object with this folder anywhere in its path. */
  removeFolder: (name: string) => Promise<void>
}

export async function openObjectStore(folder: string, store: RecordStore): Promise<ObjectStore> {
  await mkdir(folder, { recursive: true })
  const objects = store.table<StoredObject>('objects')
  const fileOf = ({ file }: StoredObject): string => join(folder, file)

  const removeFile = (object?: StoredObject): Promise<void> =>
    object ? rm(fileOf(object), { force: true }) : Promise.resolve()

  const fill = async (
    path: string,
    contentType: string,
    write: (target: string) => Promise<void>,
  ): Promise<StoredObject> => {
    const file = randomUUID()
    const target = join(folder, file)
    try {
      await write(target)
    } catch (error) {
      await rm(target, { force: true })
      throw error
    }
    const replaced = objects.get(path)
    const { size } = await stat(target)
    const object = objects.put(path, { path, file, contentType, sizeBytes: size })
    await removeFile(replaced)
    return object
  }

  const remove = async (path: string): Promise<void> => {
    const object = objects.get(path)
    objects.remove(path)
    await removeFile(object)
  }

  return {
    get: (path) => objects.get(path),
    fileOf,
    putText: (path, contentType, text) =>
      fill(path, contentType, (target) => writeFile(target, text)),
    putStream: (path, contentType, bytes) =>
      fill(path, contentType, (target) => pipeline(bytes, createWriteStream(target))),
    adopt: (path, contentType, source, keep) =>
      fill(path, contentType, (target) =>
        keep === 'move' ? rename(source, target) : copyFile(source, target),
      ),
    remove,
    removeFolder: async (name) => {
      const within = objects.all().filter(({ path }) => path.includes(`/${name}/`))
      await Promise.all(within.map(({ path }) => remove(path)))
    },
  }
}
