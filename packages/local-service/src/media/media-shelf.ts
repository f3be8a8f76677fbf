import { randomUUID } from 'node:crypto'
import { EventEmitter, once } from 'node:events'

import type { UserEvents } from '../events/user-events.ts'
import { Refusal } from '../server/answer.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'
import type { RecordStore } from '../store/record-store.ts'
import { contentKindOf, mediaAnswerOf, type StoredMedia } from './media-record.ts'

/** The media of all users, with what every area asks of them. */
export type MediaShelf = {
  /** The user's own media; everything else counts as unknown. */
  find: (userId: string, mediaId: string) => StoredMedia
  get: (mediaId: string) => StoredMedia | undefined
  all: () => StoredMedia[]
  allOf: (userId: string) => StoredMedia[]
  add: (media: NewMedia) => StoredMedia
  /** Changes a media and tells its owner's pages. */
  change: (mediaId: string, changes: Partial<StoredMedia>) => StoredMedia
  /** Completes with the next change of any media. */
  nextChange: (signal: AbortSignal) => Promise<void>
  remove: (media: StoredMedia) => Promise<void>
}

export type NewMedia = Pick<StoredMedia, 'userId' | 'fileName' | 'contentType' | 'sizeBytes'> &
  Partial<StoredMedia>

export function createMediaShelf(
  { store, storage, events }: { store: RecordStore; storage: Storage; events: UserEvents },
  now: () => number,
): MediaShelf {
  const shelf = store.table<StoredMedia>('media')
  const changes = new EventEmitter().setMaxListeners(0)

  events.describe('media.updated', (mediaId, addresses) => {
    const media = shelf.get(mediaId)
    return media && mediaAnswerOf(media, storage, addresses)
  })

  const change = (mediaId: string, changed: Partial<StoredMedia>): StoredMedia => {
    const media = shelf.change(mediaId, changed)
    events.publish(media.userId, 'media.updated', mediaId)
    changes.emit('change')
    return media
  }

  return {
    change,
    get: (mediaId) => shelf.get(mediaId),
    all: () => shelf.all(),
    find: (userId, mediaId) => {
      const media = shelf.get(mediaId)
      if (media?.userId === userId && media.status !== 'DELETED') return media
      throw new Refusal(404, 'MediaNotFoundException')
    },
    allOf: (userId) =>
      shelf.all().filter((media) => media.userId === userId && media.status !== 'DELETED'),
    add: (media) => {
      const mediaId = randomUUID()
      return shelf.put(mediaId, {
        mediaId,
        status: 'PENDING_UPLOAD',
        name: null,
        contentKind: contentKindOf(media.contentType),
        contentHash: null,
        durationMs: null,
        width: null,
        height: null,
        fps: null,
        hasAudio: null,
        source: `${MEDIA_BUCKET}/media/${media.userId}/${mediaId}/source`,
        playback: null,
        poster: null,
        transcoding: null,
        kind: null,
        import: null,
        handoffId: null,
        projectIds: [],
        createdAt: new Date(now()).toISOString(),
        ...media,
      })
    },
    nextChange: async (signal) => void (await once(changes, 'change', { signal })),
    remove: async ({ mediaId }) => {
      change(mediaId, { status: 'DELETED', playback: null, poster: null })
      await storage.removeFolder(mediaId)
    },
  }
}
