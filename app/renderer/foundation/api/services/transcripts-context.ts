/*
 * Finds, requests and awaits the transcripts of a project's media. Listings are kept per project
 * as promises, and `requestedMedia` remembers which media were asked for here, so that the next
 * lookup of an unfinished one reads the listing anew. generate goes through the same lookup to
 * turn a media key into an id before it posts the request. waitUntilTranscribed stands apart from
 * both stores and watches a single media by live events and by reading at an interval.
 */
import type { MediaTranscript } from '@kavrix/service-records'

import { dataOf } from '../answer.ts'
import { toApiError } from '../api-error.ts'
import type { ApiTransport } from '../api-transport.ts'
import { path } from './path.ts'
import { toGsUrl } from './storage-paths.ts'
import { createUsersContext } from './users-context.ts'

const READ_INTERVAL_MS = 15_000

class TranscriptionFailedError extends Error {
  override readonly name = 'TranscriptionFailedError'
  readonly mediaId: string
  readonly failureReason: string | null

  constructor({ mediaId, failureReason = null }: MediaTranscript) {
    super(`Transcription of media ${mediaId} failed: ${failureReason ?? 'no reason given'}`)
    this.mediaId = mediaId
    this.failureReason = failureReason
  }
}

class MediaNotInProjectError extends Error {
  override readonly name = 'MediaNotInProjectError'

  constructor(projectId: string, mediaKey: string) {
    super(`Project ${projectId} has no media for ${mediaKey}`)
  }
}

export function createTranscriptsContext(api: ApiTransport, readIntervalMs = READ_INTERVAL_MS) {
  const { http } = api
  // Holds promises and not results, so callers who ask while a reading is under way share it.
  const lists = new Map<string, Promise<MediaTranscript[]>>()
  const requestedMedia = new Set<string>()

  const context = {
    listForProject: (projectId: string): Promise<MediaTranscript[]> =>
      http
        .get<{ transcripts: MediaTranscript[] }>(path`projects/${projectId}/transcripts`)
        .then(({ data }) => data.transcripts),

    get: (mediaId: string) =>
      http.get<MediaTranscript>(path`media/${mediaId}/transcript`).then(dataOf),

    request: (mediaId: string) =>
      http.post<MediaTranscript>(path`media/${mediaId}/transcript`).then(dataOf),

    /** Reads a project's transcripts once; a failed reading is forgotten. */
    listOnce(projectId: string): Promise<MediaTranscript[]> {
      const known = lists.get(projectId)
      if (known) return known
      const reading = context.listForProject(projectId)
      lists.set(projectId, reading)
      // This branch only tidies up; the caller still gets the rejection through `reading` itself.
      reading.catch(() => {
        // The project's entry may have been dropped and replaced while this reading ran, and a
        // late failure must not remove the newer one.
        if (lists.get(projectId) === reading) lists.delete(projectId)
      })
      return reading
    },

    /** Whether this transcript was asked for here and may have been completed since. */
    isAwaitingCompletion: (transcript: MediaTranscript | null): transcript is MediaTranscript =>
      transcript !== null &&
      transcript.status !== 'COMPLETED' &&
      requestedMedia.has(transcript.mediaId),

    // Gives null when the project has no media for the key. A kept listing is good enough unless
    // the transcript was requested here and is not completed in it.
    async transcriptOf(projectId: string, mediaKey: string): Promise<MediaTranscript | null> {
      const find = async () =>
        (await context.listOnce(projectId)).find((each) => isOfMedia(each, mediaKey)) ?? null
      const transcript = await find()
      if (!context.isAwaitingCompletion(transcript)) return transcript
      // The mark goes together with the listing, so one request leads to one fresh reading. Left
      // in place, it would make each lookup of an unfinished transcript read again.
      requestedMedia.delete(transcript.mediaId)
      lists.delete(projectId)
      return find()
    },

    async subtitlesOf(projectId: string, mediaKey: string) {
      return { transcript: await context.transcriptOf(projectId, mediaKey) }
    },

    async generate(projectId: string, mediaKey: string) {
      const known = await context.transcriptOf(projectId, mediaKey)
      if (!known) throw new MediaNotInProjectError(projectId, mediaKey)
      const transcript = await context.request(known.mediaId)
      // Set before the check for failure, so that after a failed request too the next lookup reads
      // the listing anew.
      requestedMedia.add(known.mediaId)
      if (transcript.status === 'FAILED') throw new TranscriptionFailedError(transcript)
      // Any status other than COMPLETED and FAILED counts as PROCESSING, for example SUBMITTED.
      return {
        value: transcript.mediaId,
        status: transcript.status === 'COMPLETED' ? 'COMPLETED' : 'PROCESSING',
        language: transcript.language ?? null,
      } as const
    },

    /** Waits without limit: live events bring the news, and reading makes up for missed ones. */
    waitUntilTranscribed(mediaId: string): Promise<MediaTranscript> {
      const { promise, resolve, reject } = Promise.withResolvers<MediaTranscript>()
      // Other statuses leave the wait open. Events and reads may both bring the final status, but
      // a promise settles once, so the later verdict has no effect.
      const judge = (transcript: MediaTranscript) => {
        if (transcript.status === 'COMPLETED') resolve(transcript)
        if (transcript.status === 'FAILED') reject(new TranscriptionFailedError(transcript))
      }
      // A retryable failure such as 503 is passed over because the interval reads again; one that
      // is not, such as 404, ends the wait.
      const giveUpUnlessPassing = (failure: unknown) => {
        const error = toApiError(failure)
        if (!error.isRetryable) reject(error)
      }
      // Runs on each tick and whenever the stream opens, which catches a transcript finished
      // before anyone was listening.
      const read = () => void context.get(mediaId).then(judge, giveUpUnlessPassing)
      const ending = new AbortController()
      const timer = setInterval(read, readIntervalMs)
      createUsersContext(api)
        .events({
          signal: ending.signal,
          onOpen: read,
          onEvent: ({ type, data }) => {
            if (type === 'media.transcript' && data.mediaId === mediaId) judge(data)
          },
        })
        .catch(giveUpUnlessPassing)
      // However the wait ends, the stream and the timer must stop, or both would go on for a media
      // nobody waits for.
      return promise.finally(() => {
        ending.abort()
        clearInterval(timer)
      })
    },
  }
  return context
}

function isOfMedia(transcript: MediaTranscript, mediaKey: string): boolean {
  if (transcript.contentHash === mediaKey) return true
  const path = toGsUrl(mediaKey)
  const addresses = [transcript.mediaUrl, transcript.playbackUrl]
  // Without the check for undefined, a key that is no storage address would match a transcript
  // whose own address is none either.
  return path !== undefined && addresses.some((address) => address && toGsUrl(address) === path)
}
