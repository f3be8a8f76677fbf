/*
 * Prepares what playheads will soon reach. A registered playhead gets one cursor, through which
 * the video and GIF stores pull coming frames, while Lottie players, fonts and shaders are started
 * here in a microtask run that serves one layer after another. A layer stops when it is busy, when
 * the next plan does not fit, or when no change point is left in range; the end of a load, like
 * the end of a pass, schedules another run.
 */
import { type Tick, TICKS_PER_SECOND, ticksToSeconds } from '@kavrix/editor-document'

import { requestShaders } from '../../compositor/index.ts'
import { buildEffectPrograms } from '../../effects/index.ts'
import { rgbaByteSize } from '../../lottie/index.ts'
import { aheadTrace, registerGifLookahead } from '../../pictures/index.ts'
import { fontFamiliesLoaded, loadTextFontFamilies } from '../../text/fonts/index.ts'
import { registerVideoLookahead } from '../../video/index.ts'
import type { FramePlan, ImageDemand, SourceDemand } from '../plans/index.ts'
import { copySizesOfDemand } from './copy-sizes.ts'
import { acquireLottie, lottieEntryKey } from './lottie-sources.ts'
import type {
  AheadCursor,
  AheadLayer,
  AheadStop,
  SourceAhead,
  SourceStore,
} from './source-store.ts'
import { frameRequestOf } from './video-sources.ts'

/** To look for a GIF to the end of a long project would plan all of it, and hold up the picture. */
const FURTHEST_TICKS = 60 * TICKS_PER_SECOND

const isVideo = (demand: SourceDemand) => demand.kind === 'video'

const isGif = (demand: SourceDemand): demand is ImageDemand =>
  demand.kind === 'image' && demand.asset.kind === 'gif'

/**
 * The closures read `ahead.ticks` when they are called, so the limit of a search moves with the
 * playhead: at 20 s they look up to 80 s, wherever `after` stands.
 */
function createCursor(store: SourceStore, ahead: SourceAhead): AheadCursor {
  const nextPlan = (after: Tick, predicate: (demand: SourceDemand) => boolean) =>
    ahead.plan.nextFrame(after, predicate, ahead.ticks + FURTHEST_TICKS)
  const nextVideoFrames: AheadCursor['video']['next'] = (after) => {
    const plan = nextPlan(after, isVideo)
    if (!plan) return undefined
    const requests = plan.demands
      .filter(isVideo)
      .map((demand) =>
        frameRequestOf(demand, copySizesOfDemand(store, demand), ahead.caller(demand.key)),
      )
    return { ticks: plan.timeTicks, requests }
  }
  const nextGifFrames: AheadCursor['gif']['next'] = (after) => {
    const plan = nextPlan(after, isGif)
    if (!plan) return undefined
    const frames = plan.demands
      .filter(isGif)
      .map(({ asset, sourceFrameNumber }) => ({ asset, frame: sourceFrameNumber }))
    return { ticks: plan.timeTicks, frames }
  }
  // A getter, because the cursor outlives the pass that made it: a copied number would stay at the
  // tick of the first registration.
  const following = <Next>(next: Next) => ({
    get ticks(): Tick {
      return ahead.ticks
    },
    next,
  })
  return {
    video: following(nextVideoFrames),
    gif: following(nextGifFrames),
    after: { lottie: ahead.ticks, text: ahead.ticks, shader: ahead.ticks },
  }
}

/** Has the coming sources of a playhead prepared; to be repeated in every pass. */
export function registerLookahead(store: SourceStore, ahead: SourceAhead): void {
  // Playheads are told apart by object identity, so an owner must pass the same `SourceAhead` each
  // time. A new object gets a new cursor, whose layers start again from its `ticks`.
  const cursor = store.aheads.get(ahead) ?? createCursor(store, ahead)
  store.aheads.set(ahead, cursor)
  store.passAheads.add(ahead)
  registerVideoLookahead(store.video, cursor.video)
  registerGifLookahead(store.images, cursor.gif)
  scheduleLookahead(store)
}

/** A layer has one load at a time; its end lets the next one begin. */
function trackLoad(store: SourceStore, layer: AheadLayer, loads: Promise<void>[]): void {
  // With nothing to load the layer stays free, and `serveLayer` goes straight on to the next
  // change point.
  if (loads.length === 0) return
  // `allSettled` also resolves when a load is rejected, so a failure does not keep the layer busy
  // for good.
  store.loading[layer] = Promise.allSettled(loads).then(() => {
    store.loading[layer] = undefined
    scheduleLookahead(store)
  })
}

/** Starts what a plan needs of one layer, and gives its names; nothing when it does not fit. */
type Pull = (store: SourceStore, plan: FramePlan) => string[] | undefined

const pullLotties: Pull = (store, plan) => {
  const { entries, bytes, maxBytes } = store.lottie
  // Clips that share an asset, overrides and palette share one player, so the map counts its cost
  // once.
  const byEntry = new Map(
    plan.demands
      .filter((demand) => demand.kind === 'lottie')
      .map((demand) => [lottieEntryKey(demand), demand]),
  )
  const wanted = [...byEntry].filter(([key]) => !entries.has(key)).map(([, demand]) => demand)
  const cost = wanted.reduce((sum, { asset }) => sum + rgbaByteSize(asset), 0)
  // The plan is taken whole or not at all: with 70 of 100 bytes held, a cost of 40 gives
  // `undefined` and starts nothing. A plan that needs no new player passes even when the cache is
  // full.
  if (wanted.length > 0 && bytes + cost > maxBytes) return undefined
  const loads = wanted.map((demand) => acquireLottie(store, demand).ready)
  trackLoad(store, 'lottie', loads)
  return wanted.map(({ key }) => key)
}

/**
 * A text with any family that has already failed is left out whole, so looking ahead does not
 * repeat a failed load.
 */
const pullFonts: Pull = (store, plan) => {
  const wanted = plan.demands
    .filter((demand) => demand.kind === 'text')
    .filter(({ families }) => !fontFamiliesLoaded(families))
    .filter(({ families }) => !families.some((family) => store.text.failed.has(family)))
  const loads = wanted.map(({ families }) => loadTextFontFamilies(store.text, families))
  trackLoad(store, 'text', loads)
  return wanted.map(({ key }) => key)
}

/**
 * `serveLayer` pulls only while the queue is empty, so the keys returned are those that this plan
 * has added. No promise is tracked here; the queue itself marks the layer as busy.
 */
const pullShaders: Pull = (store, plan) => {
  const compositor = store.visual()
  requestShaders(compositor, buildEffectPrograms(plan.shaders), false)
  return [...compositor.queuedShaders.keys()]
}

const PULLS: Record<AheadLayer, Pull> = {
  lottie: pullLotties,
  text: pullFonts,
  shader: pullShaders,
}

const isBusy = (store: SourceStore, layer: AheadLayer): boolean =>
  layer === 'shader' ? store.visual().queuedShaders.size > 0 : store.loading[layer] !== undefined

/** The unprepared change point that some playhead reaches soonest. */
function soonestStartOf({ aheads }: SourceStore, layer: AheadLayer) {
  let soonest: { cursor: AheadCursor; plan: FramePlan; dueMs: number } | undefined
  for (const [ahead, cursor] of aheads) {
    // `after` may lie behind a playhead that has moved on; the later of the two skips change
    // points that have already passed.
    const after = Math.max(cursor.after[layer], ahead.ticks)
    const plan = ahead.plan.nextStart(after, ahead.ticks + FURTHEST_TICKS)
    if (!plan) continue
    const dueMs = ticksToSeconds(plan.timeTicks - ahead.ticks) * 1000
    // Each due time counts from its own playhead: a start at 52 s seen from 50 s (2000 ms) goes
    // before one at 14 s seen from 10 s (4000 ms).
    if (dueMs < (soonest?.dueMs ?? Infinity)) soonest = { cursor, plan, dueMs }
  }
  return soonest
}

/**
 * Goes from change point to change point until a pull leaves the layer busy. The loop needs
 * `nextStart` to give a plan later than `after`, or a plan with nothing to load would come back
 * endlessly.
 */
function serveLayer(store: SourceStore, layer: AheadLayer): { reason: AheadStop; dueMs: number } {
  while (!isBusy(store, layer)) {
    const next = soonestStartOf(store, layer)
    if (!next) return { reason: 'end', dueMs: 0 }
    const { cursor, plan, dueMs } = next
    const items = PULLS[layer](store, plan)
    if (!items) return { reason: 'budget', dueMs }
    for (const item of items) aheadTrace.PULL({ layer, item, dueMs })
    // Moved on only after a successful pull, so a plan refused for its size is tried again in the
    // next run.
    cursor.after[layer] = plan.timeTicks
  }
  return { reason: 'capacity', dueMs: 0 }
}

/**
 * Calls made before the microtask runs are merged into one run.
 */
export function scheduleLookahead(store: SourceStore): void {
  if (store.itemsScheduled) return
  store.itemsScheduled = true
  queueMicrotask(() => {
    // Cleared before the work, so that a request made during the run schedules another instead of
    // being lost.
    store.itemsScheduled = false
    // A load can end after the store was disposed of, and its callback still schedules a run.
    if (store.disposed || store.aheads.size === 0) return
    for (const layer of ['lottie', 'text', 'shader'] as const) {
      const { reason, dueMs } = serveLayer(store, layer)
      // Traced only when the reason changes, as runs are frequent and often stop for the same one.
      if (store.itemStops[layer] !== reason) aheadTrace.PULL_STOP({ layer, reason, dueMs })
      store.itemStops[layer] = reason
    }
  })
}
