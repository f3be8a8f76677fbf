import { randomUUID } from 'node:crypto'
import { mkdir, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'

import type { RecordStore } from '../store/record-store.ts'
import type { Derived, Drawer, Drawing } from './scene.ts'

export type StoredObject = {
  /** Bucket and key, joined by a slash. */
  path: string
  /** A name of our own making: what a caller names never becomes a path on this computer. */
  file: string
  contentType: string
  sizeBytes: number
  createdAt: string
  /** Set while the object is only described: it is drawn when it is first read. */
  drawing?: Drawing | Derived
}

export type ObjectStore = {
  get: (path: string) => StoredObject | undefined
  /** The object with its bytes in place. */
  ready: (path: string) => Promise<StoredObject | undefined>
  fileOf: (object: StoredObject) => string
  /** The file of an object that has to be there, with its bytes in place. */
  readyFile: (path: string) => Promise<string>
  /** Promises an object that is drawn when somebody wants to see it. */
  describe: (path: string, contentType: string, drawing: Drawing | Derived) => void
  /** Keeps what `write` puts into the file that it is given; a failed write leaves all as it was. */
  create: (
    path: string,
    contentType: string,
    write: (file: string) => Promise<unknown>,
  ) => Promise<StoredObject>
  remove: (path: string) => Promise<void>
  /** Removes every object with this folder anywhere in its path. */
  removeFolder: (name: string) => Promise<void>
}

export async function openObjectStore(
  folder: string,
  store: RecordStore,
  drawObject: Drawer<Drawing | Derived>,
): Promise<ObjectStore> {
  await mkdir(folder, { recursive: true })
  const objects = store.table<StoredObject>('objects')
  const drawings = new Map<string, Promise<StoredObject>>()
  const fileOf = ({ file }: StoredObject): string => join(folder, file)

  const removeFile = (object?: StoredObject): Promise<void> =>
    object?.file ? rm(fileOf(object), { force: true }) : Promise.resolve()

  const create: ObjectStore['create'] = async (path, contentType, write) => {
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
    const object = objects.put(path, {
      path,
      file,
      contentType,
      sizeBytes: size,
      createdAt: new Date().toISOString(),
    })
    if (replaced?.file) {
      // A killed service comes back with the record on disk, which still names the old file.
      await store.flush()
      await removeFile(replaced)
    }
    return object
  }

  const remove = async (path: string): Promise<void> => {
    const object = objects.get(path)
    objects.remove(path)
    await removeFile(object)
  }

  const draw = (
    path: string,
    contentType: string,
    drawing: Drawing | Derived,
  ): Promise<StoredObject> => {
    const running = drawings.get(path)
    if (running) return running
    const started = create(path, contentType, (file) => drawObject(drawing, file)).finally(() =>
      drawings.delete(path),
    )
    drawings.set(path, started)
    return started
  }

  const ready: ObjectStore['ready'] = async (path) => {
    const object = objects.get(path)
    return object?.drawing ? draw(path, object.contentType, object.drawing) : object
  }

  return {
    get: (path) => objects.get(path),
    ready,
    fileOf,
    readyFile: async (path) => {
      const object = await ready(path)
      if (!object) throw new Error(`${path} is not in storage`)
      return fileOf(object)
    },
    create,
    describe: (path, contentType, drawing) =>
      void objects.put(path, {
        path,
        file: '',
        contentType,
        sizeBytes: 0,
        createdAt: new Date().toISOString(),
        drawing,
      }),
    remove,
    removeFolder: async (name) => {
      const within = objects.all().filter(({ path }) => path.includes(`/${name}/`))
      await Promise.all(within.map(({ path }) => remove(path)))
    },
  }
}
