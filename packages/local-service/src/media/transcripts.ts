import { writeFile } from 'node:fs/promises'

import type { UserEvents } from '../events/user-events.ts'
import type { Jobs } from '../jobs.ts'
import type { Addresses } from '../server/addresses.ts'
import { json } from '../server/answer.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'
import type { RecordStore } from '../store/record-store.ts'
import type { StoredMedia } from './media-record.ts'
import type { MediaShelf } from './media-shelf.ts'
import { type SpokenWord, standInWordsOf } from './speech.ts'

type Transcript = {
  mediaId: string
  userId: string
  status: 'PENDING' | 'COMPLETED' | 'FAILED'
  failureReason: string | null
  /** Path of the words in storage. */
  words: string | null
}

export type Transcripts = {
  /** Transcribes a media at once, unless that has been done. */
  complete: (media: StoredMedia) => Promise<void>
  routes: UserRoute[]
}

type Collaborators = {
  store: RecordStore
  storage: Storage
  shelf: MediaShelf
  events: UserEvents
  jobs: Jobs
}

export function createTranscripts({
  store,
  storage,
  shelf,
  events,
  jobs,
}: Collaborators): Transcripts {
  const transcripts = store.table<Transcript>('transcripts')

  const answerOf = (media: StoredMedia, addresses: Addresses) => {
    const { status = 'NONE', failureReason = null, words } = transcripts.get(media.mediaId) ?? {}
    const signed = words ? storage.signedUrlOf(addresses, words) : undefined
    return {
      mediaId: media.mediaId,
      contentHash: media.contentHash,
      mediaUrl: storage.urlOf(addresses, media.source),
      playbackUrl: media.playback && storage.urlOf(addresses, media.playback),
      status,
      language: status === 'COMPLETED' ? 'en' : null,
      failureReason,
      url: signed?.url ?? null,
      expiresAt: signed?.expiresAt ?? null,
      durationMs: media.durationMs,
    }
  }

  events.describe('media.transcript', (mediaId, addresses) => {
    const media = shelf.get(mediaId)
    return media && answerOf(media, addresses)
  })

  const complete: Transcripts['complete'] = async (media) => {
    const { mediaId, userId, hasAudio } = media
    if (transcripts.get(mediaId)?.status === 'COMPLETED') return
    const words = `${MEDIA_BUCKET}/transcoded/${userId}/${mediaId}/words.json`
    const text = JSON.stringify({ words: spokenWordsOf(media) })
    if (hasAudio) await storage.create(words, 'application/json', (file) => writeFile(file, text))
    const outcome = hasAudio
      ? ({ status: 'COMPLETED', failureReason: null, words } as const)
      : ({ status: 'FAILED', failureReason: 'NO_AUDIO', words: null } as const)
    transcripts.put(mediaId, { mediaId, userId, ...outcome })
    events.publish(userId, 'media.transcript', mediaId)
  }

  const start = (mediaId: string): void =>
    jobs.run('Transcribing', async () => {
      await jobs.pause(6)
      await complete(shelf.get(mediaId)!)
    })

  for (const { mediaId, status } of transcripts.all()) if (status === 'PENDING') start(mediaId)

  const mediaIn = ({ userId, params }: UserRequest): StoredMedia =>
    shelf.find(userId, params.mediaId!)

  const routes = [
    userRoute('GET', 'media/:mediaId/transcript', (request) =>
      json(answerOf(mediaIn(request), request.addresses)),
    ),
    userRoute('POST', 'media/:mediaId/transcript', (request) => {
      const media = mediaIn(request)
      const { mediaId, userId } = media
      const known = transcripts.get(mediaId)
      if (!known || known.status === 'FAILED') {
        const pending = { status: 'PENDING', failureReason: null, words: null } as const
        transcripts.put(mediaId, { mediaId, userId, ...pending })
        start(mediaId)
      }
      return json(answerOf(media, request.addresses))
    }),
    userRoute('GET', 'projects/:projectId/transcripts', ({ userId, params, addresses }) =>
      json({
        transcripts: shelf
          .allOf(userId)
          .filter(({ projectIds }) => projectIds.includes(params.projectId!))
          .map((media) => answerOf(media, addresses)),
      }),
    ),
  ]
  return { complete, routes }
}

export function spokenWordsOf({ script, hasAudio, durationMs }: StoredMedia): SpokenWord[] {
  if (script) return script.flatMap(({ words }) => words)
  return hasAudio ? standInWordsOf(durationMs ?? 0) : []
}
