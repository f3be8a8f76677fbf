/*
 * Decides which GIF frames to decode before they are drawn. Calls to schedule are gathered into
 * one run, which repeatedly takes the nearest coming moment among the playheads of all live passes
 * and queues its frames, until the budget or the moments within reach run out. Planned moments
 * stay in each walk between runs, while places and byte counts belong to a single run. A frame
 * that finishes decoding schedules another run, which picks up what busy decoders had to leave.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'

import { nextTask } from '../tasks/index.ts'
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
  /**
   * How far into walk.offered this run has got; the entries before that place wait for a busy
   * decoder.
   */
  places: Map<GifLookahead, number>
  /** Frames that stay, those taken by this run included. */
  kept: DrawnFrames
  keptBytes: number
  busy: Set<DecodedGif>
  /** Set aside for decoders that are still busy. */
  reservedBytes: number
  /** New moments that playheads gave to this run. */
  asked: number
  /** Playheads that have no more to give. */
  ended: Set<GifLookahead>
}

const FURTHEST_SECONDS = 60
/** A playhead plans each moment that it is asked for, and all at once would hold up the picture. */
const MOST_ASKED = 24

let lastStop: string | undefined

const reportStop = (reason: 'budget' | 'capacity' | 'end', seconds: number): void => {
  // Runs that keep ending for the same reason leave one event, not one each.
  if (reason === lastStop) return
  lastStop = reason
  aheadTrace.PULL_STOP({ layer: 'gif', reason, dueMs: seconds * 1000 })
}

const entryAt = (
  run: PoolRun,
  lookahead: GifLookahead,
  walk: GifWalk,
): UpcomingGifFrames | undefined => {
  const place = run.places.get(lookahead) ?? 0
  if (place < walk.offered.length) return walk.offered[place]
  if (run.asked === MOST_ASKED || run.ended.has(lookahead)) return undefined
  // If the playhead has moved past the last planned moment, planning goes on from the playhead:
  // with after at 500 and ticks at 900, it asks from 900.
  const entry = lookahead.next(Math.max(walk.after, lookahead.ticks))
  if (!entry) {
    run.ended.add(lookahead)
    return undefined
  }
  run.asked += 1
  walk.offered.push(entry)
  walk.after = entry.ticks
  return entry
}

const nearestEntry = (run: PoolRun): Upcoming | undefined => {
  let nearest: Upcoming | undefined
  for (const passes of livePasses) {
    for (const [lookahead, walk] of passes.pulls) {
      const entry = entryAt(run, lookahead, walk)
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
  return {
    places: new Map(),
    kept,
    keptBytes,
    busy: new Set(),
    reservedBytes: 0,
    asked: 0,
    ended: new Set(),
  }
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
  // A frame wanted again later by the same playhead keeps one record, with the latest moment.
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
  // Nothing can be decoded here, so the frame counts as done and does not hold up its moment.
  if (!isGif(picture) || !isUsable(picture)) return 'taken'
  const { queue, decoding } = picture.gif
  if (!picture.frames[frame]?.image) {
    const bytes = gifFrameBytes(picture)
    const isNew = !run.kept.get(picture)?.has(frame)
    // Bytes set aside for nearer frames count too: 7 MB kept, 2 MB reserved and 2 MB more exceed a
    // budget of 10 MB. A frame that is kept anyway adds nothing.
    if (isNew && run.keptBytes + run.reservedBytes + bytes > gifBudget()) return 'over-budget'
    const isQueued = queue.has(frame)
    // A GIF gets one new frame at a time. The bytes of the next are set aside, so that later
    // moments cannot use them up before the decoder is free.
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
    if (!upcoming && run.asked === MOST_ASKED) {
      // The limit was reached, not the end, so planning goes on in a later task.
      void nextTask().then(scheduleGifPool)
      return
    }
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
    // Removing a finished entry moves the next one into its place, while a busy one stays for a
    // later run. From A, B, C, a finished A leaves B at place 0, and a busy B sends the run on to
    // C at place 1.
    if (isDone) walk.offered.splice(place, 1)
    else run.places.set(lookahead, place + 1)
  }
}

let isScheduled = false

export const scheduleGifPool = (): void => {
  if (isScheduled) return
  isScheduled = true
  queueMicrotask(() => {
    // Cleared first, so that a call during the run schedules another.
    isScheduled = false
    runPool()
  })
}

whenGifFrameDecoded(scheduleGifPool)
