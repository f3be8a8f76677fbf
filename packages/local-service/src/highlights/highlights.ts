import { randomUUID } from 'node:crypto'

import { spokenMomentsOf } from '../choosing/index.ts'
import type { Jobs } from '../jobs.ts'
import type { StoredMedia } from '../media/media-record.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { Hearing, Transcripts } from '../media/transcripts.ts'
import { json, Refusal } from '../server/answer.ts'
import { numberIn, optionalTextIn } from '../server/fields.ts'
import { readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { RecordStore } from '../store/record-store.ts'

type StoredMoment = {
  momentId: string
  origin: 'AUTO' | 'CUSTOM'
  startMs: number
  endMs: number
  score: number | null
  title: string | null
  label?: string | null
  /** A fact of this moment. */
  why?: string
}

type Highlight = {
  highlightId: string
  mediaId: string
  userId: string
  status: 'FINDING' | 'READY' | 'FAILED'
  failureReason: string | null
  moments: StoredMoment[]
}

export type Highlights = {
  /** The next search for moments fails for this reason. */
  failNext: (reason: string) => void
  routes: UserRoute[]
}

const FAILURE_REASONS = ['PREPARATION_FAILED', 'NO_MOMENTS', 'NOT_STARTED']
const MOST_FOUND_MOMENTS = 6
const MS_PER_MOMENT = 10_000
const MAX_OWN_MOMENTS = 50
const MIN_MOMENT_MS = 500
const MAX_MOMENT_MS = 180_000

type Collaborators = {
  store: RecordStore
  media: MediaShelf
  transcripts: Transcripts
  jobs: Jobs
}

/** In a short video not everything stands out. */
const momentCountOf = (durationMs: number): number =>
  Math.min(MOST_FOUND_MOMENTS, Math.ceil(durationMs / MS_PER_MOMENT))

const momentsIn = (hearing: Hearing, durationMs: number): StoredMoment[] =>
  hearing.kind === 'heard'
    ? spokenMomentsOf({ words: hearing.words, durationMs }, momentCountOf(durationMs)).map(
        ({ topicShare: _share, ...moment }) => {
          return { ...moment, momentId: randomUUID(), origin: 'AUTO' }
        },
      )
    : []

export function createHighlights({ store, media, transcripts, jobs }: Collaborators): Highlights {
  const highlights = store.table<Highlight>('highlights')

  const plannedFailures: string[] = []

  const finishSearch = ({ highlightId, mediaId }: Highlight, hearing: Hearing): Highlight => {
    const found = momentsIn(hearing, media.get(mediaId)?.durationMs ?? 0)
    const cause = hearing.kind === 'unknown-language' ? 'PREPARATION_FAILED' : 'NO_MOMENTS'
    const failureReason = plannedFailures.shift() ?? (found.length > 0 ? null : cause)
    if (failureReason) return highlights.change(highlightId, { status: 'FAILED', failureReason })
    const moments = [...found, ...highlights.get(highlightId)!.moments]
    return highlights.change(highlightId, { status: 'READY', moments })
  }

  const search = (highlight: Highlight): void =>
    jobs.run('Finding moments', async () => {
      const source = media.find(highlight.userId, highlight.mediaId)
      const hearing = await transcripts.complete(source).catch((error: unknown) => {
        // A stopped service goes on searching at its next start.
        if (jobs.signal.aborted) throw error
        return { kind: 'unknown-language' } as const
      })
      finishSearch(highlight, hearing)
    })

  for (const highlight of highlights.all()) if (highlight.status === 'FINDING') search(highlight)

  /** The search begins when moments are first asked for; drawn videos need no time for it. */
  const findMoments = (source: StoredMedia): Highlight => {
    const { mediaId, userId, script } = source
    const highlightId = randomUUID()
    const begun = { status: 'FINDING', failureReason: null } as const
    const highlight = highlights.put(highlightId, {
      highlightId,
      mediaId,
      userId,
      ...begun,
      moments: [],
    })
    if (script) {
      return finishSearch(highlight, { kind: 'heard', words: transcripts.wordsOf(source) })
    }
    search(highlight)
    return highlight
  }

  const highlightIn = ({ userId, params }: UserRequest): Highlight => {
    const highlight = highlights.get(params.highlightId!)
    if (highlight?.userId === userId) return highlight
    throw new Refusal(404, 'HighlightNotFoundException')
  }

  const answerOf = ({ userId: _owner, ...highlight }: Highlight) =>
    json({ ...highlight, archetype: 'talking_head' })

  const addMoment = async (request: UserRequest) => {
    const fields = await readFields(request)
    const { highlightId, mediaId, moments } = highlightIn(request)
    const [startMs, endMs] = [numberIn(fields, 'startMs'), numberIn(fields, 'endMs')]
    const { durationMs } = media.find(request.userId, mediaId)
    const length = endMs - startMs
    const isInside = startMs >= 0 && endMs <= (durationMs ?? Infinity)
    if (!isInside || length < MIN_MOMENT_MS || length > MAX_MOMENT_MS) {
      throw new Refusal(400, 'InvalidHighlightMomentException')
    }
    const own = moments.filter(({ origin }) => origin === 'CUSTOM')
    if (own.length >= MAX_OWN_MOMENTS) throw new Refusal(409, 'TooManyHighlightMomentsException')
    const title = optionalTextIn(fields, 'title') ?? null
    const moment = { momentId: randomUUID(), origin: 'CUSTOM', startMs, endMs, title } as const
    const added = [...moments, { ...moment, score: null }]
    return answerOf(highlights.change(highlightId, { moments: added }))
  }

  const removeMoment = (request: UserRequest) => {
    const { highlightId, moments } = highlightIn(request)
    const left = moments.filter(({ momentId }) => momentId !== request.params.momentId)
    if (left.length === moments.length) throw new Refusal(404, 'HighlightMomentNotFoundException')
    return answerOf(highlights.change(highlightId, { moments: left }))
  }

  const failNext = (reason: string): void => {
    if (!FAILURE_REASONS.includes(reason)) throw new Refusal(400, 'UnknownFailureReasonException')
    plannedFailures.push(reason)
  }

  const routes = [
    userRoute('GET', 'highlights', ({ userId, query }) => {
      const source = media.find(userId, query.get('mediaId') ?? '')
      const known = highlights.all().find(({ mediaId }) => mediaId === source.mediaId)
      if (known) return answerOf(known)
      if (source.contentKind !== 'VIDEO' || !source.playback) {
        throw new Refusal(404, 'HighlightNotFoundException')
      }
      return answerOf(findMoments(source))
    }),
    userRoute('POST', 'highlights/:highlightId/moments', addMoment),
    userRoute('DELETE', 'highlights/:highlightId/moments/:momentId', removeMoment),
  ]
  return { failNext, routes }
}
