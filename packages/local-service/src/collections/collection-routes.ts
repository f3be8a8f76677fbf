import type { ClipMaker } from '../projects/clip-maker.ts'
import { json, NO_CONTENT, Refusal } from '../server/answer.ts'
import { numberIn, optionalTextIn, textIn } from '../server/fields.ts'
import { matchesSearch, pageOf } from '../server/paging.ts'
import { readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { CollectionShelf, StoredCollection } from './collection-shelf.ts'
import type { FolderShelf } from './folders.ts'

type Collaborators = { shelf: CollectionShelf; folders: FolderShelf; clips: ClipMaker }

export function createCollectionRoutes({ shelf, folders, clips }: Collaborators): UserRoute[] {
  const collectionIn = ({ userId, params }: UserRequest): StoredCollection =>
    shelf.find(userId, params.collectionId!)

  const list = ({ userId, query, addresses }: UserRequest) => {
    const folderId = query.get('folderId')
    const matching = shelf
      .allOf(userId)
      .filter(
        (collection) =>
          (!folderId || collection.folderId === folderId) &&
          matchesSearch(collection.title, query.get('search')),
      )
    const keyOf = ({ createdAt, collectionId }: StoredCollection) => `${createdAt}~${collectionId}`
    const { rows, nextCursor } = pageOf(matching, query, { keyOf })
    return json({ collections: rows.map((row) => shelf.answerOf(row, addresses)), nextCursor })
  }

  const change = async (request: UserRequest) => {
    const fields = await readFields(request)
    const collection = collectionIn(request)
    const title = optionalTextIn(fields, 'title')
    const folderId = optionalTextIn(fields, 'folderId') ?? null
    if (folderId !== null) folders.find(request.userId, folderId)
    const filed = 'folderId' in fields ? shelf.note(collection, { folderId }) : collection
    const changed = title ? shelf.change(filed.collectionId, { title }) : filed
    return json(shelf.answerOf(changed, request.addresses))
  }

  const createClip = async (request: UserRequest) => {
    const collection = collectionIn(request)
    const fields = await readFields(request)
    const cut = {
      startMs: numberIn(fields, 'startMs'),
      endMs: numberIn(fields, 'endMs'),
      title: optionalTextIn(fields, 'title'),
    }
    if (cut.startMs < 0 || cut.endMs <= cut.startMs) {
      throw new Refusal(400, 'InvalidClipRangeException')
    }
    const { projectId } = await clips.addTo(collection, textIn(fields, 'mediaId'), cut)
    return json({ projectId }, 201)
  }

  const path = 'collections/:collectionId'
  return [
    userRoute('GET', 'collections', list),
    userRoute('GET', path, (request) =>
      json(shelf.answerOf(collectionIn(request), request.addresses)),
    ),
    userRoute('PATCH', path, change),
    userRoute('DELETE', path, (request) => {
      shelf.remove(collectionIn(request))
      return NO_CONTENT
    }),
    userRoute('POST', `${path}/viewed`, (request) => {
      shelf.note(collectionIn(request), { viewedAt: new Date().toISOString() })
      return NO_CONTENT
    }),
    userRoute('POST', `${path}/clips`, createClip),
  ]
}
