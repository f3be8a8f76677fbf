import { REPLIES } from '../assistant/replies.ts'
import { isTake, type StoredMedia } from '../media/media-record.ts'
import type { Brief } from './brief.ts'

export type Moment = { title: string; startMs: number; endMs: number; score: number }

const LONGEST_MS = 45_000
const SHORTEST_MS = 3_000
const TEASER_MS = 8_000
const TITLE_WORDS = 10

/**
 * Moments spread evenly over a video. A short video holds fewer of them than were asked for.
 */
export function momentsOf(durationMs: number, count: number): Moment[] {
  const held = Math.max(1, Math.min(count, Math.floor(durationMs / SHORTEST_MS)))
  const stride = durationMs / held
  const length = Math.min(stride * 0.8, LONGEST_MS)
  return Array.from({ length: held }, (_, index) => {
    const startMs = Math.round(index * stride + (stride - length) / 2)
    return {
      title: REPLIES.momentTitles[index % REPLIES.momentTitles.length]!,
      startMs,
      endMs: Math.round(startMs + length),
      score: Math.max(55, 96 - index * 5),
    }
  })
}

const teaserOf = (durationMs: number): Moment => ({
  ...momentsOf(durationMs, 1)[0]!,
  startMs: Math.round(durationMs / 3),
  endMs: Math.round(Math.min(durationMs, durationMs / 3 + TEASER_MS)),
})

/** A take's file name says nothing, but the script below the request opens with its hook. */
export function titleOf(source: StoredMedia, request: string): string {
  if (!isTake(source)) return source.name ?? source.fileName.replace(/\.\w+$/, '')
  const words = request
    .split('\n')[1]
    ?.split(/(?<=[.!?…])\s/)[0]
    ?.match(/\S+/g)
  if (!words) return 'My recording'
  const title = words
    .slice(0, TITLE_WORDS)
    .join(' ')
    .replace(/[.,;:]$/, '')
  return words.length > TITLE_WORDS ? `${title}…` : title
}

export type SourcedMoment = Moment & {
  source: StoredMedia
  /** Further videos that follow it whole. */
  sequels?: StoredMedia[]
}

/** Clips are shared out among the sources; an edit is made of each, or a single one of all in their order. */
export function momentsFor(
  { goal, outputs, request }: Brief,
  sources: StoredMedia[],
): SourcedMoment[] {
  return sources.flatMap((source, index) => {
    const duration = source.durationMs ?? 0
    const share = Math.ceil((outputs - index) / sources.length)
    if (share < 1) return []
    const title = titleOf(source, request)
    if (goal === 'EDIT' && outputs === 1) {
      return { title, startMs: 0, endMs: duration, score: 90, source, sequels: sources.slice(1) }
    }
    const moments = {
      TEASER: [teaserOf(duration)],
      CLIPS: momentsOf(duration, share),
      EDIT: [{ title, startMs: 0, endMs: duration, score: 90 }],
    }
    return moments[goal].map((moment) => ({ ...moment, source }))
  })
}
