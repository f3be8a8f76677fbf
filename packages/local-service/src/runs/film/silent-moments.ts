import {
  LEAST_LEFT,
  lengthOf,
  restOf,
  sharedMsOf,
  type Speech,
  type Stretch,
} from '../../choosing/index.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import type { Moment } from './moment.ts'
import { titleOf } from './titles.ts'

const LONGEST_MS = 45_000
export const SHORTEST_MS = 3_000
/** Nobody sees a smaller difference. */
const NOTICEABLE = 0.1
/** Something is left between two of them. */
const FILLED = 0.8
/** Much shorter ones than the whole video would give are only what others have left of it. */
const LEAST_SHARE = 1 / 4

/** Nobody can tell what happens in them, so they are named after their video, and have no headline. */
export function silentMomentsOf(
  source: StoredMedia,
  stretches: Stretch[],
  request: string,
): Moment[] {
  const title = titleOf(source, request)
  return stretches.map(({ startMs, endMs }) => {
    return { title, headline: '', startMs, endMs, score: null, topicShare: 0, source }
  })
}

const lengthFor = (roomMs: number, count: number, mostMs: number): number =>
  Math.min((roomMs / count) * FILLED, mostMs)

function evenStretchesIn(room: Stretch, count: number, mostMs: number): Stretch[] {
  const stride = lengthOf(room) / count
  const length = lengthFor(lengthOf(room), count, mostMs)
  return Array.from({ length: count }, (_, index) => {
    const startMs = Math.round(room.startMs + index * stride + (stride - length) / 2)
    return { startMs, endMs: Math.round(startMs + length) }
  })
}

/** Spread over what is free of a video, which may hold fewer of them than were asked for. */
export function freeStretchesOf(
  { durationMs, taken = [] }: Speech,
  count: number,
  mostMs = LONGEST_MS,
): Stretch[] {
  const most = Math.max(1, Math.min(count, Math.floor(durationMs / SHORTEST_MS)))
  const leastMs = lengthFor(durationMs, most, mostMs) * LEAST_SHARE
  const rooms = restOf(taken, durationMs).map((free) => ({ free, held: 0 }))
  for (let placed = 0; placed < most; placed++) {
    const [widest] = rooms.toSorted(
      (left, right) =>
        lengthOf(right.free) / (right.held + 1) - lengthOf(left.free) / (left.held + 1),
    )
    if (!widest || lengthFor(lengthOf(widest.free), widest.held + 1, mostMs) < leastMs) break
    widest.held++
  }
  return rooms.flatMap(({ free, held }) => evenStretchesIn(free, held, mostMs))
}

/** The same place in another length, as far as the film there is free; nothing where hardly any is. */
export function stretchAround(
  stretch: Stretch,
  { durationMs, taken = [] }: Speech,
  wantedMs: number,
): Stretch | undefined {
  const [free] = restOf(taken, durationMs).toSorted(
    (left, right) => sharedMsOf(right, stretch) - sharedMsOf(left, stretch),
  )
  if (!free || sharedMsOf(free, stretch) < lengthOf(stretch) * LEAST_LEFT) return undefined
  const lengthMs = Math.min(wantedMs, lengthOf(free))
  const isWhole = sharedMsOf(free, stretch) === lengthOf(stretch)
  const isNoticed = Math.abs(lengthMs - lengthOf(stretch)) > lengthOf(stretch) * NOTICEABLE
  if (isWhole && !isNoticed) return stretch
  const latest = free.endMs - lengthMs
  const middle = (stretch.startMs + stretch.endMs) / 2
  const startMs = Math.round(Math.min(Math.max(free.startMs, middle - lengthMs / 2), latest))
  return { startMs, endMs: Math.round(startMs + lengthMs) }
}
