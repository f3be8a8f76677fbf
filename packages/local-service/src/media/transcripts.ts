import { readFileSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'

import type { Script } from '../drawing/script.ts'
import type { UserEvents } from '../events/user-events.ts'
import type { Jobs } from '../jobs.ts'
import type { Addresses } from '../server/addresses.ts'
import { json } from '../server/answer.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { StoredObject } from '../storage/object-store.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'
import type { RecordStore } from '../store/record-store.ts'
import type { Hearing, HearingOptions, MediaHearing } from './media-hearing.ts'
import type { StoredMedia } from './media-record.ts'
import type { MediaShelf } from './media-shelf.ts'
import type { SpokenWord } from './speech.ts'

export type { Hearing }

type Transcript = {
  userId: string
  mediaId: string
  state: 'pending' | 'broken' | Hearing['kind']
}

export type Transcripts = {
  /** What is said in a media; it is heard unless that has been done. */
  complete: (
    media: StoredMedia,
    signal?: AbortSignal,
    onProgress?: HearingOptions['onProgress'],
  ) => Promise<Hearing>
  /** The words of a media that has been heard; none of any other. */
  wordsOf: (media: StoredMedia) => SpokenWord[]
  /** Nothing while nobody has listened to it. */
  hearingOf: (media: StoredMedia) => Hearing | undefined
  /** What pages are told of it, with where its words lie. */
  answerOf: (media: StoredMedia, addresses: Addresses) => object
  routes: UserRoute[]
}

type Collaborators = {
  store: RecordStore
  storage: Storage
  shelf: MediaShelf
  events: UserEvents
  hear: MediaHearing
  jobs: Jobs
}

const COMPLETED = { status: 'COMPLETED', language: null, failureReason: null }
const FAILED = { status: 'FAILED', language: null }
const ANSWERS = {
  none: { status: 'NONE', language: null, failureReason: null },
  pending: { status: 'PENDING', language: null, failureReason: null },
  heard: { ...COMPLETED, language: 'en' },
  silent: COMPLETED,
  'unknown-language': { ...FAILED, failureReason: 'only English speech is understood' },
  broken: { ...FAILED, failureReason: 'its sound could not be heard' },
}

/** The same bytes say the same, also when they are uploaded again. */
const keyOf = ({ userId, contentHash, mediaId }: StoredMedia): string =>
  `${userId}/${contentHash ?? mediaId}`

/** With what only the service itself needs to know of them. */
const wordsPathOf = (media: StoredMedia): string =>
  `${MEDIA_BUCKET}/transcoded/${keyOf(media)}/words.json`

export function createTranscripts(collaborators: Collaborators): Transcripts {
  const { store, storage, shelf, events, hear, jobs } = collaborators
  const transcripts = store.table<Transcript>('hearings')

  /** Whatever else is found out about the words of hours is kept by their list. */
  const known = new WeakMap<Script | StoredObject, SpokenWord[]>()
  const readWords = (source: Script | StoredObject): SpokenWord[] => {
    if (Array.isArray(source)) return source.flatMap(({ words }) => words)
    const text = readFileSync(storage.fileOf(source), 'utf8')
    return (JSON.parse(text) as { words: SpokenWord[] }).words
  }

  const subtitlesPathOf = (media: StoredMedia): string => {
    const path = `${MEDIA_BUCKET}/transcoded/${keyOf(media)}/subtitles.json`
    if (!storage.get(path)) {
      storage.describe(path, 'application/json', { subtitlesOf: wordsPathOf(media) })
    }
    return path
  }

  const answerOf = (media: StoredMedia, addresses: Addresses) => {
    const answer = ANSWERS[transcripts.get(keyOf(media))?.state ?? 'none']
    const signed =
      answer.status === 'COMPLETED'
        ? storage.signedUrlOf(addresses, subtitlesPathOf(media))
        : undefined
    return {
      mediaId: media.mediaId,
      contentHash: media.contentHash,
      mediaUrl: storage.urlOf(addresses, media.source),
      playbackUrl: media.playback && storage.urlOf(addresses, media.playback),
      ...answer,
      url: signed?.url ?? null,
      expiresAt: signed?.expiresAt ?? null,
      durationMs: media.durationMs,
    }
  }

  events.describe('media.transcript', (mediaId, addresses) => {
    const media = shelf.get(mediaId)
    return media && answerOf(media, addresses)
  })

  const report = (media: StoredMedia, state: Transcript['state']): void => {
    const { userId, mediaId } = media
    transcripts.put(keyOf(media), { userId, mediaId, state })
    events.publish(userId, 'media.transcript', mediaId)
  }

  const wordsOf = (media: StoredMedia): SpokenWord[] => {
    const source = media.script ?? storage.get(wordsPathOf(media))
    if (!source) return []
    const words = known.get(source) ?? readWords(source)
    known.set(source, words)
    return words
  }

  const keptHearingOf = (media: StoredMedia): Hearing | undefined => {
    const state = transcripts.get(keyOf(media))?.state
    if (state === 'heard') return { kind: state, words: wordsOf(media) }
    return state === 'silent' || state === 'unknown-language' ? { kind: state } : undefined
  }

  const complete: Transcripts['complete'] = async (media, signal, onProgress) => {
    const known = keptHearingOf(media)
    if (known) return known
    const hearing = await hear(media, { signal, onProgress })
    if (hearing.kind !== 'unknown-language') {
      const text = JSON.stringify({ words: hearing.kind === 'heard' ? hearing.words : [] })
      await storage.create(wordsPathOf(media), 'application/json', (file) => writeFile(file, text))
    }
    report(media, hearing.kind)
    return hearing
  }

  const start = (media: StoredMedia): void =>
    jobs.run('Transcribing', async () => {
      try {
        await complete(media)
      } catch (error) {
        // A stopped service takes the hearing up again at its next start.
        if (!jobs.signal.aborted) report(media, 'broken')
        throw error
      }
    })

  for (const { mediaId, state } of transcripts.all()) {
    const media = shelf.get(mediaId)
    if (media && state === 'pending') start(media)
  }

  const mediaIn = ({ userId, params }: UserRequest): StoredMedia =>
    shelf.find(userId, params.mediaId!)

  const routes = [
    userRoute('GET', 'media/:mediaId/transcript', (request) =>
      json(answerOf(mediaIn(request), request.addresses)),
    ),
    userRoute('POST', 'media/:mediaId/transcript', (request) => {
      const media = mediaIn(request)
      const state = transcripts.get(keyOf(media))?.state ?? 'broken'
      if (state === 'broken') {
        report(media, 'pending')
        start(media)
      }
      return json(answerOf(media, request.addresses))
    }),
  ]
  return {
    complete,
    wordsOf,
    hearingOf: (media) =>
      media.script ? { kind: 'heard', words: wordsOf(media) } : keptHearingOf(media),
    answerOf,
    routes,
  }
}
