import { randomUUID } from 'node:crypto'
import { readFileSync } from 'node:fs'

import type { Jobs } from '../jobs.ts'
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

/** Nothing here understands a video: every moment gets one of these judgements. */
const JUDGEMENTS = JSON.parse(
  readFileSync(new URL('../../content/moments.json', import.meta.url), 'utf8'),
) as { score: number; label: string; hook: string | null; payoff: string | null; why: string }[]
const FAILURE_REASONS = ['PREPARATION_FAILED', 'NO_MOMENTS', 'NOT_STARTED']
const FINDING_SECONDS = 8
const MAX_OWN_MOMENTS = 50
const MIN_MOMENT_MS = 500
const MAX_MOMENT_MS = 180_000

export function createHighlights(store: RecordStore, media: MediaShelf, jobs: Jobs): Highlights {
  const highlights = store.table<Highlight>('highlights')

  const plannedFailures: string[] = []

  const finishSearch = ({ highlightId, mediaId }: Highlight): Highlight => {
    const failureReason = plannedFailures.shift()
    if (failureReason) return highlights.change(highlightId, { status: 'FAILED', failureReason })
    const durationMs = media.get(mediaId)?.durationMs ?? 0
    const found = momentsOf(durationMs, JUDGEMENTS.length).map((moment, index) => ({
      ...moment,
      ...JUDGEMENTS[index]!,
      momentId: randomUUID(),
      origin: 'AUTO' as const,
    }))
    const moments = [...found, ...highlights.get(highlightId)!.moments]
    return highlights.change(highlightId, { status: 'READY', moments })
  }

  const searchSlowly = (highlight: Highlight): void =>
    jobs.run('Finding moments', async () => {
      await jobs.pause(FINDING_SECONDS)
      finishSearch(highlight)
    })

  for (const highlight of highlights.all())
    if (highlight.status === 'FINDING') searchSlowly(highlight)

  /** The search begins when moments are first asked for; drawn videos need no time for it. */
  const findMoments = ({ mediaId, userId, script }: StoredMedia): Highlight => {
    const highlightId = randomUUID()
    const begun = { status: 'FINDING', failureReason: null } as const
    const highlight = highlights.put(highlightId, {
      highlightId,
      mediaId,
      userId,
      ...begun,
      moments: [],
    })
    if (script) return finishSearch(highlight)
    searchSlowly(highlight)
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
