import { randomUUID } from 'node:crypto'

import type { StoredMedia } from '../media/media-record.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import { momentsOf } from '../runs/moments.ts'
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
}

type Highlight = { highlightId: string; mediaId: string; userId: string; moments: StoredMoment[] }

const AUTO_MOMENTS = 6
const MAX_MOMENTS = 50
const MIN_MOMENT_MS = 1_000
const MAX_MOMENT_MS = 180_000

export function createHighlightRoutes(store: RecordStore, media: MediaShelf): UserRoute[] {
  const highlights = store.table<Highlight>('highlights')

  /** Moments of a video are found when they are first asked for. */
  const findMoments = ({ mediaId, userId, durationMs }: StoredMedia): Highlight => {
    const highlightId = randomUUID()
    const moments = momentsOf(durationMs ?? 0, AUTO_MOMENTS).map((moment) => ({
      ...moment,
      momentId: randomUUID(),
      origin: 'AUTO' as const,
    }))
    return highlights.put(highlightId, { highlightId, mediaId, userId, moments })
  }

  const highlightIn = ({ userId, params }: UserRequest): Highlight => {
    const highlight = highlights.get(params.highlightId!)
    if (highlight?.userId === userId) return highlight
    throw new Refusal(404, 'HighlightNotFoundException')
  }

  const answerOf = ({ userId: _owner, ...highlight }: Highlight) =>
    json({ ...highlight, status: 'READY', failureReason: null, archetype: 'talking_head' })

  const addMoment = async (request: UserRequest) => {
    const { highlightId, mediaId, moments } = highlightIn(request)
    const fields = await readFields(request)
    const [startMs, endMs] = [numberIn(fields, 'startMs'), numberIn(fields, 'endMs')]
    const { durationMs } = media.find(request.userId, mediaId)
    const length = endMs - startMs
    const isInside = startMs >= 0 && endMs <= (durationMs ?? Infinity)
    if (!isInside || length < MIN_MOMENT_MS || length > MAX_MOMENT_MS) {
      throw new Refusal(400, 'InvalidHighlightMomentException')
    }
    if (moments.length >= MAX_MOMENTS) throw new Refusal(409, 'TooManyHighlightMomentsException')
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

  return [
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
}
