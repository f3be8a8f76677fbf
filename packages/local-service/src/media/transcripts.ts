import { readFileSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'

import { listen } from '@kavrix/speech'

import type { UserEvents } from '../events/user-events.ts'
import type { Jobs } from '../jobs.ts'
import type { Addresses } from '../server/addresses.ts'
import { json } from '../server/answer.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'
import type { RecordStore } from '../store/record-store.ts'
import type { StoredMedia } from './media-record.ts'
import type { MediaShelf } from './media-shelf.ts'
import type { MediaTools } from './media-tools.ts'
import type { SpokenWord } from './speech.ts'

type Transcript = {
  mediaId: string
  userId: string
  status: 'PENDING' | 'COMPLETED' | 'FAILED'
  language: string | null
  failureReason: string | null
  /** Path of the words in storage. */
  words: string | null
}

export type Hearing =
  | { kind: 'heard'; words: SpokenWord[] }
  | { kind: 'silent' }
  | { kind: 'unknown-language' }

export type Transcripts = {
  /** What is said in a media, heard at once unless that has been done. */
  complete: (media: StoredMedia, signal?: AbortSignal) => Promise<Hearing>
  /** The words of a media that has been heard; none of any other. */
  wordsOf: (media: StoredMedia) => SpokenWord[]
  routes: UserRoute[]
}

type Collaborators = {
  store: RecordStore
  storage: Storage
  shelf: MediaShelf
  events: UserEvents
  tools: MediaTools
  jobs: Jobs
}

/** Below it, the listener takes another language for English. */
const LEAST_LOG_PROBABILITY = -0.8

export function createTranscripts({
  store,
  storage,
  shelf,
  events,
  tools,
  jobs,
}: Collaborators): Transcripts {
  const transcripts = store.table<Transcript>('transcripts')

  const answerOf = (media: StoredMedia, addresses: Addresses) => {
    const transcript = transcripts.get(media.mediaId)
    const { status = 'NONE', language = null, failureReason = null, words } = transcript ?? {}
    const signed = words ? storage.signedUrlOf(addresses, words) : undefined
    return {
      mediaId: media.mediaId,
      contentHash: media.contentHash,
      mediaUrl: storage.urlOf(addresses, media.source),
      playbackUrl: media.playback && storage.urlOf(addresses, media.playback),
      status,
      language,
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

  const wordsOf = ({ mediaId, script }: StoredMedia): SpokenWord[] => {
    if (script) return script.flatMap(({ words }) => words)
    const object = storage.get(transcripts.get(mediaId)?.words ?? '')
    if (!object) return []
    return (JSON.parse(readFileSync(storage.fileOf(object), 'utf8')) as { words: SpokenWord[] })
      .words
  }

  const hear = async (media: StoredMedia, signal: AbortSignal): Promise<Hearing> => {
    if (media.script) return { kind: 'heard', words: wordsOf(media) }
    const source = media.hasAudio ? await storage.ready(media.source) : undefined
    if (!source) return { kind: 'silent' }
    const sound = tools.readSound(storage.fileOf(source), signal)
    const { words, logProbability } = await listen(sound, { signal })
    if (words.length === 0) return { kind: 'silent' }
    if (logProbability < LEAST_LOG_PROBABILITY) return { kind: 'unknown-language' }
    return { kind: 'heard', words }
  }

  const keep = async ({ mediaId, userId }: StoredMedia, hearing: Hearing): Promise<void> => {
    const path = `${MEDIA_BUCKET}/transcoded/${userId}/${mediaId}/words.json`
    if (hearing.kind === 'unknown-language') {
      const failureReason = 'Only English is understood here'
      const failed = { status: 'FAILED', language: null, failureReason, words: null } as const
      transcripts.put(mediaId, { mediaId, userId, ...failed })
    } else {
      const words = hearing.kind === 'heard' ? hearing.words : []
      const text = JSON.stringify({ words })
      await storage.create(path, 'application/json', (file) => writeFile(file, text))
      const language = hearing.kind === 'heard' ? 'en' : null
      const completed = { status: 'COMPLETED', language, failureReason: null, words: path } as const
      transcripts.put(mediaId, { mediaId, userId, ...completed })
    }
    events.publish(userId, 'media.transcript', mediaId)
  }

  const complete: Transcripts['complete'] = async (media, signal = jobs.signal) => {
    const known = transcripts.get(media.mediaId)
    if (known?.status === 'COMPLETED') {
      return known.language ? { kind: 'heard', words: wordsOf(media) } : { kind: 'silent' }
    }
    const hearing = await hear(media, AbortSignal.any([signal, jobs.signal]))
    await keep(media, hearing)
    return hearing
  }

  const start = (mediaId: string): void =>
    jobs.run('Transcribing', async () => {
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
        const none = { language: null, failureReason: null, words: null }
        const pending = { status: 'PENDING', ...none } as const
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
  return { complete, wordsOf, routes }
}
