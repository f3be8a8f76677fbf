import { readFileSync } from 'node:fs'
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

type Transcript = {
  mediaId: string
  userId: string
  status: 'PENDING' | 'COMPLETED' | 'FAILED'
  failureReason: string | null
  /** Path of the words in storage. */
  words: string | null
}

/** Times in milliseconds of the media. */
export type SpokenWord = { text: string; start: number; end: number }

type Collaborators = {
  store: RecordStore
  storage: Storage
  shelf: MediaShelf
  events: UserEvents
  jobs: Jobs
}

const SPEECH = readFileSync(new URL('../../content/speech.txt', import.meta.url), 'utf8')
const WORD_MS = 340
const SENTENCE_PAUSE_MS = 600

export function createTranscriptRoutes({
  store,
  storage,
  shelf,
  events,
  jobs,
}: Collaborators): UserRoute[] {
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

  const transcribe = async (mediaId: string): Promise<void> => {
    const { userId, durationMs, hasAudio } = shelf.get(mediaId)!
    await jobs.pause(6)
    const words = `${MEDIA_BUCKET}/transcoded/${userId}/${mediaId}/words.json`
    const text = JSON.stringify({ words: spokenWordsOf(durationMs ?? 0) })
    if (hasAudio) await storage.create(words, 'application/json', (file) => writeFile(file, text))
    transcripts.change(
      mediaId,
      hasAudio ? { status: 'COMPLETED', words } : { status: 'FAILED', failureReason: 'NO_AUDIO' },
    )
    events.publish(userId, 'media.transcript', mediaId)
  }

  const start = (mediaId: string): void => jobs.run('Transcribing', () => transcribe(mediaId))

  for (const { mediaId, status } of transcripts.all()) if (status === 'PENDING') start(mediaId)

  const mediaIn = ({ userId, params }: UserRequest): StoredMedia =>
    shelf.find(userId, params.mediaId!)

  return [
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
}

/** Nothing here understands speech: one fixed text is spread over the length of the sound. */
export function spokenWordsOf(durationMs: number): SpokenWord[] {
  const texts = SPEECH.split(/\s+/).filter(Boolean)
  const words: SpokenWord[] = []
  for (let start = 200, index = 0; start + WORD_MS <= durationMs; index++) {
    const text = texts[index % texts.length]!
    words.push({ text, start, end: start + WORD_MS })
    start += WORD_MS + (/[.?!]$/.test(text) ? SENTENCE_PAUSE_MS : 0)
  }
  return words
}
