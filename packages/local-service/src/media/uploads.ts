import type { Addresses } from '../server/addresses.ts'
import { json, Refusal } from '../server/answer.ts'
import {
  type Fields,
  isFields,
  numberIn,
  optionalTextIn,
  recordsIn,
  textIn,
} from '../server/fields.ts'
import { readFields } from '../server/request.ts'
import { type UserRoute, userRoute } from '../server/user-route.ts'
import type { Storage } from '../storage/storage.ts'
import type { MediaPreparation } from './media-preparation.ts'
import { contentTypeOf, isDocument, mediaAnswerOf, type StoredMedia } from './media-record.ts'
import type { MediaShelf } from './media-shelf.ts'

type Collaborators = { shelf: MediaShelf; storage: Storage; preparation: MediaPreparation }

export const MAX_SIZE_BYTES = 10 * 2 ** 30
const HASH_PATTERN = /^[\w-]{1,128}$/

export function createUploadRoutes({ shelf, storage, preparation }: Collaborators): UserRoute[] {
  const register = (userId: string, file: Fields, projectId?: string): StoredMedia => {
    const fileName = textIn(file, 'fileName')
    const sizeBytes = numberIn(file, 'sizeBytes')
    const contentHash = textIn(file, 'contentHash')
    if (fileName.length > 255) throw new Refusal(400, 'InvalidMediaFileNameException')
    if (sizeBytes < 0 || sizeBytes > MAX_SIZE_BYTES) {
      throw new Refusal(400, 'MediaSizeOutOfRangeException')
    }
    if (!HASH_PATTERN.test(contentHash)) {
      throw new Refusal(400, 'InvalidMediaContentHashException')
    }
    const known = shelf.allOf(userId).find((media) => media.contentHash === contentHash)
    if (known) return attach(known, projectId)
    return shelf.add({
      userId,
      fileName,
      sizeBytes,
      contentHash,
      contentType: contentTypeOf(textIn(file, 'contentType'), fileName),
      handoffId: optionalTextIn(file, 'handoffId') ?? null,
      projectIds: projectId ? [projectId] : [],
      ...probedFactsOf(file.probe),
    })
  }

  const attach = (media: StoredMedia, projectId?: string): StoredMedia =>
    !projectId || media.projectIds.includes(projectId)
      ? media
      : shelf.change(media.mediaId, { projectIds: [...media.projectIds, projectId] })

  const ticketOf = (media: StoredMedia, addresses: Addresses) => {
    const alreadyUploaded = media.status === 'READY'
    return {
      media: mediaAnswerOf(media, storage, addresses),
      alreadyUploaded,
      upload: alreadyUploaded
        ? null
        : storage.resumableTarget(addresses, media.source, media.contentType),
      sidecars: [],
    }
  }

  const complete = async (media: StoredMedia): Promise<StoredMedia> => {
    if (media.status === 'READY') return media
    const object = storage.get(media.source)
    if (!object) throw new Refusal(409, 'MediaNotUploadedException')
    if (object.sizeBytes !== media.sizeBytes) {
      await storage.remove(media.source)
      throw new Refusal(422, 'MediaUploadMismatchException')
    }
    return preparation.prepare(media)
  }

  return [
    userRoute('POST', 'media/uploads', async (request) => {
      const fields = await readFields(request)
      const files = recordsIn(fields, 'files')
      if (files.length === 0) throw new Refusal(400, 'EmptyMediaUploadBatchException')
      const projectId = optionalTextIn(fields, 'projectId')
      const registered = files.map((file) => register(request.userId, file, projectId))
      // What could not be read before may be of a format that was learned since.
      const media = await Promise.all(
        registered.map((entry) => (isUnreadable(entry) ? preparation.retry(entry) : entry)),
      )
      return json({ files: media.map((entry) => ticketOf(entry, request.addresses)) })
    }),
    userRoute('POST', 'media/:mediaId/upload-completed', async (request) => {
      const { projectId } = await readFields(request)
      const media = shelf.find(request.userId, request.params.mediaId!)
      const completed = await complete(
        attach(media, typeof projectId === 'string' ? projectId : undefined),
      )
      return json(mediaAnswerOf(completed, storage, request.addresses))
    }),
  ]
}

const isUnreadable = (media: StoredMedia): boolean =>
  media.status === 'READY' &&
  !isDocument(media) &&
  media.playback === null &&
  media.transcoding?.status !== 'QUEUED'

/** What the page measured, shown until the file itself can be looked at. */
function probedFactsOf(probe: unknown): Partial<StoredMedia> {
  if (!isFields(probe)) return {}
  const numberOf = (name: string) => (typeof probe[name] === 'number' ? probe[name] : null)
  return {
    durationMs: numberOf('durationMs'),
    width: numberOf('width'),
    height: numberOf('height'),
    hasAudio: typeof probe.hasAudio === 'boolean' ? probe.hasAudio : null,
  }
}
