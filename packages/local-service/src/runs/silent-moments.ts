import {
  doOverlap,
  LEAST_LEFT,
  lengthOf,
  restOf,
  sharedMsOf,
  type Speech,
  type Stretch,
} from '../choosing/index.ts'
import type { StoredMedia } from '../media/media-record.ts'
import type { Moment } from './clips.ts'
import { titleOf } from './source-title.ts'

const LONGEST_MS = 45_000
export const SHORTEST_MS = 3_000
/** Nobody sees a smaller difference. */
const NOTICEABLE = 0.1

/** Nobody can tell what happens in them, so they are named after their video, and have no headline. */
export function silentMomentsOf(
  source: StoredMedia,
  stretches: Stretch[],
  request: string,
): Moment[] {
  const name = titleOf(source, request)
  return stretches.map(({ startMs, endMs }, index) => {
    const title = stretches.length > 1 ? `${name} (${index + 1})` : name
    return { title, headline: '', startMs, endMs, score: null, topicShare: 0, source }
  })
}

/** Spread evenly over a video. A short video holds fewer of them than were asked for. */
function evenStretchesOf(durationMs: number, count: number, mostMs: number): Stretch[] {
  const held = Math.max(1, Math.min(count, Math.floor(durationMs / SHORTEST_MS)))
  const stride = durationMs / held
  const length = Math.min(stride * 0.8, mostMs)
  return Array.from({ length: held }, (_, index) => {
    const startMs = Math.round(index * stride + (stride - length) / 2)
    return { startMs, endMs: Math.round(startMs + length) }
  })
}

/** Closer together, until enough of them lie beside what is barred. */
export function freeStretchesOf(
  { durationMs, taken = [] }: Speech,
  count: number,
  mostMs = LONGEST_MS,
): Stretch[] {
  const closest = count + 3 * taken.length
  let free: Stretch[] = []
  for (let spread = count; spread <= closest && free.length < count; spread++) {
    const found = evenStretchesOf(durationMs, spread, mostMs).filter(
      (stretch) => !taken.some((part) => doOverlap(part, stretch)),
    )
    if (found.length > free.length) free = found
  }
  return free.slice(0, count)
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
