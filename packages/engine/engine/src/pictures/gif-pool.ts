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
import type {
  DrawnFrames,
  GifLookahead,
  GifWalk,
  PicturePasses,
  UpcomingGifFrames,
} from './pass-state.ts'

/** Decodes the frames of GIFs that playheads are coming to, the nearest first. */

type Upcoming = {
  passes: PicturePasses
  lookahead: GifLookahead
  walk: GifWalk
  entry: UpcomingGifFrames
  seconds: number
}

/** A run may look at thousands of frames, so whatever it counts, it counts once. */
type PoolRun = {
  places: Map<GifLookahead, number>
  /** Frames that stay, those taken by this run included. */
  kept: DrawnFrames
  keptBytes: number
  busy: Set<DecodedGif>
  /** Set aside for decoders that are still busy. */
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
      const entry = entryAt(lookahead, walk, places.get(lookahead) ?? 0)
      if (!entry) continue
      const seconds = (entry.ticks - lookahead.ticks) / TICKS_PER_SECOND
      if (seconds > FURTHEST_SECONDS || (nearest && seconds >= nearest.seconds)) continue
      nearest = { passes, lookahead, walk, entry, seconds }
    }
  }
  return nearest
}

const startRun = (): PoolRun => {
  for (const { pulls } of livePasses) {
    for (const [lookahead, walk] of pulls) {
      walk.offered = walk.offered.filter(({ ticks }) => ticks > lookahead.ticks)
    }
  }
  const kept = keptGifFrames()
  let keptBytes = 0
  for (const [picture, frames] of kept) keptBytes += frames.size * gifFrameBytes(picture)
  return { places: new Map(), kept, keptBytes, busy: new Set(), reservedBytes: 0 }
}

const reserve = (
  run: PoolRun,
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
  const frames = run.kept.get(decoded) ?? new Set()
  run.kept.set(decoded, frames)
  if (!frames.has(frame)) run.keptBytes += gifFrameBytes(decoded)
  frames.add(frame)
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
    const isNew = !run.kept.get(picture)?.has(frame)
    if (isNew && run.keptBytes + run.reservedBytes + bytes > gifBudget()) return 'over-budget'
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
  reserve(run, upcoming, picture, frame)
  return 'taken'
}

const runPool = (): void => {
  const run = startRun()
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
    const place = run.places.get(lookahead) ?? 0
    if (isDone) walk.offered.splice(place, 1)
    else run.places.set(lookahead, place + 1)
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
