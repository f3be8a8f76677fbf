import { TICKS_PER_SECOND } from '@kavrix/editor-document'

import { aheadTrace } from './ahead-trace.ts'
import {
  gifBudget,
  gifFrameBytes,
  isGif,
  isUsable,
  noteDemand,
  pictureOf,
} from './decoded-picture.ts'
import type { DecodedGif, PictureAsset } from './decoded-picture.ts'
import { queueGifFrame, whenGifFrameDecoded } from './gif-frames.ts'
import { keptGifFrames, livePasses } from './pass-state.ts'
import type { GifLookahead, GifWalk, PicturePasses, UpcomingGifFrames } from './pass-state.ts'

/** Decodes the frames of GIFs that playheads are coming to, the nearest first. */

type Upcoming = {
  passes: PicturePasses
  lookahead: GifLookahead
  walk: GifWalk
  entry: UpcomingGifFrames
  seconds: number
}

/** What one run has set aside for decoders that are still busy. */
type PoolRun = {
  places: Map<GifLookahead, number>
  busy: Set<DecodedGif>
  reservedBytes: number
}

const FURTHEST_SECONDS = 60

let lastStop: string | undefined

const reportStop = (reason: 'budget' | 'capacity' | 'end', seconds: number): void => {
  if (reason === lastStop) return
  lastStop = reason
  aheadTrace.PULL_STOP({ layer: 'gif', reason, dueMs: seconds * 1000 })
}

const entryAt = (
  lookahead: GifLookahead,
  walk: GifWalk,
  place: number,
): UpcomingGifFrames | undefined => {
  if (place < walk.offered.length) return walk.offered[place]
  const entry = lookahead.next(Math.max(walk.after, lookahead.ticks))
  if (!entry) return undefined
  walk.offered.push(entry)
  walk.after = entry.ticks
  return entry
}

const nearestEntry = ({ places }: PoolRun): Upcoming | undefined => {
  let nearest: Upcoming | undefined
  for (const passes of livePasses) {
    for (const [lookahead, walk] of passes.pulls) {
      walk.offered = walk.offered.filter(({ ticks }) => ticks > lookahead.ticks)
      const entry = entryAt(lookahead, walk, places.get(lookahead) ?? 0)
      if (!entry) continue
      const seconds = (entry.ticks - lookahead.ticks) / TICKS_PER_SECOND
      if (seconds > FURTHEST_SECONDS || (nearest && seconds >= nearest.seconds)) continue
      nearest = { passes, lookahead, walk, entry, seconds }
    }
  }
  return nearest
}

const isKept = (picture: DecodedGif, frame: number): boolean =>
  keptGifFrames().get(picture)?.has(frame) === true

const keptBytes = (): number => {
  let bytes = 0
  for (const [picture, frames] of keptGifFrames()) bytes += frames.size * gifFrameBytes(picture)
  return bytes
}

const reserve = (
  { passes, lookahead, entry: { ticks } }: Upcoming,
  decoded: DecodedGif,
  frame: number,
): void => {
  noteDemand(decoded, frame)
  const known = passes.taken.find(
    (taken) => taken.decoded === decoded && taken.frame === frame && taken.pull === lookahead,
  )
  if (known) known.ticks = Math.max(known.ticks, ticks)
  else passes.taken.push({ decoded, frame, pull: lookahead, ticks })
}

type PullResult = 'taken' | 'busy' | 'over-budget'

const pullFrame = (
  run: PoolRun,
  upcoming: Upcoming,
  asset: PictureAsset,
  frame: number,
): PullResult => {
  const picture = pictureOf(asset)
  if (!isGif(picture) || !isUsable(picture)) return 'taken'
  const { queue, decoding } = picture.gif
  if (!picture.frames[frame]?.image) {
    const bytes = gifFrameBytes(picture)
    const isNew = !isKept(picture, frame)
    if (isNew && keptBytes() + run.reservedBytes + bytes > gifBudget()) return 'over-budget'
    const isQueued = queue.has(frame)
    if (!isQueued && (run.busy.has(picture) || decoding || queue.size > 0)) {
      run.busy.add(picture)
      run.reservedBytes += bytes
      return 'busy'
    }
    if (!isQueued) {
      queueGifFrame(picture, frame)
      const item = `${asset.assetId}#${frame}`
      aheadTrace.PULL({ layer: 'gif', item, dueMs: upcoming.seconds * 1000 })
    }
  }
  reserve(upcoming, picture, frame)
  return 'taken'
}

const runPool = (): void => {
  const run: PoolRun = { places: new Map(), busy: new Set(), reservedBytes: 0 }
  for (;;) {
    const upcoming = nearestEntry(run)
    if (!upcoming) {
      reportStop(run.busy.size > 0 ? 'capacity' : 'end', 0)
      return
    }
    const { lookahead, walk, entry, seconds } = upcoming
    let isDone = true
    for (const { asset, frame } of entry.frames) {
      const result = pullFrame(run, upcoming, asset, frame)
      if (result === 'over-budget') {
        reportStop('budget', seconds)
        return
      }
      if (result === 'busy') isDone = false
    }
    if (isDone) walk.offered = walk.offered.filter((offered) => offered !== entry)
    else run.places.set(lookahead, (run.places.get(lookahead) ?? 0) + 1)
  }
}

let isScheduled = false

export const scheduleGifPool = (): void => {
  if (isScheduled) return
  isScheduled = true
  queueMicrotask(() => {
    isScheduled = false
    runPool()
  })
}

whenGifFrameDecoded(scheduleGifPool)
