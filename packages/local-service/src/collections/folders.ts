import { randomUUID } from 'node:crypto'

import { json, NO_CONTENT, Refusal } from '../server/answer.ts'
import { textIn } from '../server/fields.ts'
import { readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { RecordStore } from '../store/record-store.ts'
import type { CollectionShelf } from './collection-shelf.ts'

export type StoredFolder = {
  folderId: string
  userId: string
  name: string
  createdAt: string
  updatedAt: string
}

export type FolderShelf = {
  find: (userId: string, folderId: string) => StoredFolder
  add: (userId: string, name: string) => StoredFolder
  routes: UserRoute[]
}

export function createFolderShelf(
  store: RecordStore,
  collections: CollectionShelf,
  now: () => number,
): FolderShelf {
  const folders = store.table<StoredFolder>('folders')
  const time = (): string => new Date(now()).toISOString()

  const find = (userId: string, folderId: string): StoredFolder => {
    const folder = folders.get(folderId)
    if (folder?.userId === userId) return folder
    throw new Refusal(404, 'FolderNotFoundException')
  }

  const folderIn = ({ userId, params }: UserRequest): StoredFolder => find(userId, params.folderId!)

  const add = (userId: string, name: string): StoredFolder => {
    const folderId = randomUUID()
    return folders.put(folderId, { folderId, userId, name, createdAt: time(), updatedAt: time() })
  }

  const collectionsIn = ({ userId, folderId }: StoredFolder) =>
    collections.allOf(userId).filter((collection) => collection.folderId === folderId)

  const answerOf = (folder: StoredFolder) => {
    const { userId: _owner, ...shared } = folder
    return { ...shared, collectionCount: collectionsIn(folder).length }
  }

  return {
    find,
    add,
    routes: [
      userRoute('GET', 'folders', ({ userId }) =>
        json({
          folders: folders
            .all()
            .filter((folder) => folder.userId === userId)
            .map(answerOf),
        }),
      ),
      userRoute('POST', 'folders', async (request) =>
        json(answerOf(add(request.userId, textIn(await readFields(request), 'name'))), 201),
      ),
      userRoute('PATCH', 'folders/:folderId', async (request) => {
        const name = textIn(await readFields(request), 'name')
        const { folderId } = folderIn(request)
        return json(answerOf(folders.change(folderId, { name, updatedAt: time() })))
      }),
      userRoute('DELETE', 'folders/:folderId', (request) => {
        const folder = folderIn(request)
        for (const collection of collectionsIn(folder)) {
          collections.note(collection, { folderId: null })
        }
        folders.remove(folder.folderId)
        return NO_CONTENT
      }),
    ],
  }
}
