import { json, NO_CONTENT, Refusal } from '../server/answer.ts'
import { textIn, textsIn } from '../server/fields.ts'
import { matchesSearch, pageOf } from '../server/paging.ts'
import { readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { Storage } from '../storage/storage.ts'
import type { MediaPreparation } from './media-preparation.ts'
import { mediaAnswerOf, playablePathOf, type StoredMedia } from './media-record.ts'
import type { MediaShelf } from './media-shelf.ts'

type Collaborators = { shelf: MediaShelf; storage: Storage; preparation: MediaPreparation }

const MAX_RESOLVED_KEYS = 200

export function createLibraryRoutes({ shelf, storage, preparation }: Collaborators): UserRoute[] {
  const mediaIn = ({ userId, params }: UserRequest): StoredMedia =>
    shelf.find(userId, params.mediaId!)

  const list = ({ userId, query, addresses }: UserRequest) => {
    const [projectId, kind] = [query.get('projectId'), query.get('contentKind')]
    const matching = shelf
      .allOf(userId)
      .filter(
        (media) =>
          media.status === 'READY' &&
          (!kind || media.contentKind === kind) &&
          (!projectId || media.projectIds.includes(projectId)) &&
          matchesSearch(media.name ?? media.fileName, query.get('search')),
      )
    const keyOf = (media: StoredMedia): string => `${media.createdAt}~${media.mediaId}`
    const { rows, nextCursor } = pageOf(matching, query, { keyOf })
    return json({ media: rows.map((row) => mediaAnswerOf(row, storage, addresses)), nextCursor })
  }

  const removeOrDetach = async (request: UserRequest) => {
    const media = mediaIn(request)
    const projectId = request.query.get('projectId')
    if (projectId) {
      const projectIds = media.projectIds.filter((id) => id !== projectId)
      shelf.change(media.mediaId, { projectIds })
    } else await shelf.remove(media)
    return NO_CONTENT
  }

  const resolve = async (request: UserRequest) => {
    const keys = textsIn(await readFields(request), 'keys')
    const own = shelf.allOf(request.userId)
    if (keys.length > MAX_RESOLVED_KEYS) throw new Refusal(400, 'TooManyKeysException')
    const paths = keys
      .map((key) => ({ key, path: playablePathOf(key.replace(/^gs:\/\//, ''), own) }))
      // Bucket, folder, owner: other people's objects are never signed.
      .filter(({ path }) => path.split('/')[2] === request.userId && storage.get(path))
    // A player gives up on a file that is slow to answer, so a sample is drawn before it is named.
    await Promise.all(paths.map(({ path }) => storage.ready(path)))
    return json(
      Object.fromEntries(
        paths.map(({ key, path }) => [key, storage.signedUrlOf(request.addresses, path)]),
      ),
    )
  }

  return [
    userRoute('GET', 'media', list),
    userRoute('POST', 'media/resolve', resolve),
    userRoute('GET', 'media/:mediaId', (request) =>
      json(mediaAnswerOf(mediaIn(request), storage, request.addresses)),
    ),
    userRoute('PATCH', 'media/:mediaId', async (request) => {
      const name = textIn(await readFields(request), 'name')
      const media = shelf.change(mediaIn(request).mediaId, { name })
      return json(mediaAnswerOf(media, storage, request.addresses))
    }),
    userRoute('DELETE', 'media/:mediaId', removeOrDetach),
    userRoute('POST', 'media/:mediaId/transcoding/retry', async (request) => {
      const media = mediaIn(request)
      if (!media.transcoding) throw new Refusal(404, 'MediaTranscodingNotFoundException')
      if (media.transcoding.status !== 'FAILED') {
        throw new Refusal(409, 'TranscodingNotFailedException')
      }
      return json((await preparation.retry(media)).transcoding)
    }),
  ]
}
