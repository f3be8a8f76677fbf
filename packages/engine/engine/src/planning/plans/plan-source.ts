/*
 * Turns one use of a medium at the planned time into a demand that says which source frame to show
 * and how large. planSource finds the asset, gets the elapsed time from shownElapsedOf and passes
 * both to the planner for the kind. Videos and GIFs map that time to a position in the source and
 * then to a frame index; Lottie goes by seconds. An undefined result means there is nothing to
 * draw: the asset was noted in the context's missing list, or the clip ran out of its source.
 */
import {
  contentTicksAt,
  frameDurationTicks,
  isOnFrameGrid,
  type LottieOverride,
  type PaletteSlots,
  type Tick,
  ticksToSeconds,
  wrapContentTicks,
  type WrapMode,
} from '@kavrix/editor-document'

import type { Size } from '../../compositor/index.ts'
import { frameIndexAtTicks, type VideoAsset } from '../../containers/index.ts'
import { lottieFrameAt } from '../../lottie/index.ts'
import { isOpenedVideo, type OpenedMedia } from '../../opening/index.ts'
import type { PictureAsset } from '../../pictures/index.ts'
import { findAsset, type PlanningContext } from './planning-context.ts'
import { isPicture } from './project-media.ts'
import type {
  ImageDemand,
  LottieDemand,
  PictureDemand,
  SourceView,
  VideoDemand,
} from './source-demand.ts'

/** "edge" is a clip in a transition, which may show outside its span; the last two are overlays. */
export type SourceMode = 'clip' | 'edge' | 'loop' | 'stretch'

/** A medium being played: by a clip, an overlay or a backdrop. */
export type SourceUse = {
  key: string
  /** Of the item that is named when something is wrong. */
  id: string
  kind: 'video' | 'image' | 'gif' | 'lottie'
  assetId: string
  mode: SourceMode
  /** On the timeline. */
  startTicks: Tick
  durationTicks: Tick
  contentInTicks: Tick
  speed?: number
  wrap: WrapMode
  /**
   * A position in the source, not on the timeline: a video stays on it whatever the elapsed time,
   * mode or wrap.
   */
  freezeTicks?: Tick
  overrides?: readonly LottieOverride[]
  palette?: PaletteSlots
  /**
   * A function because the source's size is known only once the asset has been found.
   */
  viewOf: (source: Size) => SourceView & { cells?: SourceView[] }
}

function frameGridError(use: SourceUse, fps: number): Error {
  const { id, speed = 1, contentInTicks, startTicks, durationTicks } = use
  const described = (ticks: Tick): string =>
    `${ticks} ticks (${(ticks / frameDurationTicks(fps)).toFixed(3)} frames)`
  const boundary =
    speed === 1 ? `contentIn = ${described(contentInTicks)}` : `start = ${described(startTicks)}`
  return new Error(
    `Video clip ${id} is not frame-snapped to the project's frame grid: ${boundary}, duration = ${described(durationTicks)} at ${fps} fps. Snap clip boundaries to whole frames.`,
  )
}

/** The time since a use began; in a transition, that of the first or last frame in its own span. */
export function shownElapsedOf(
  { timeTicks, project }: PlanningContext,
  { mode, startTicks, durationTicks }: Pick<SourceUse, 'mode' | 'startTicks' | 'durationTicks'>,
): Tick {
  const elapsed = timeTicks - startTicks
  if (mode !== 'edge') return elapsed
  const frameTicks = frameDurationTicks(project.timeline.fps)
  // The start of the last frame that begins inside the span: with 100-tick frames and a duration
  // of 250 it is frame 2, so an elapsed 240 becomes 200 and -50 becomes 0.
  const lastFrame = Math.ceil(durationTicks / frameTicks) - 1
  return Math.max(0, Math.min(elapsed, lastFrame * frameTicks))
}

/** Nothing where a clip that does not wrap has run out of its source. */
function sourceTicksOf(use: SourceUse, elapsed: Tick, sourceTicks: Tick): Tick | undefined {
  // Must come before any position is used, since gifFrameIndex and loopAt divide by this duration.
  if (sourceTicks <= 0) {
    const noun = use.kind === 'video' ? 'Video' : 'GIF'
    throw new Error(`${noun} asset ${use.assetId} of ${use.id} has no duration`)
  }
  // A side of a transition is also drawn outside its span, so it holds a picture where the clip
  // alone would show nothing.
  const wrap = use.mode === 'edge' && use.wrap === 'empty' ? 'clamp' : use.wrap
  return wrapContentTicks(contentTicksAt(use, elapsed), sourceTicks, wrap)
}

/**
 * Takes frames as evenly spaced: with 10 frames over 1000 ticks, tick 250 gives frame 2. Tick 1000
 * would give 10, hence the cap at 9.
 */
export const gifFrameIndex = ({ frames, durationTicks }: PictureAsset, ticks: Tick): number =>
  Math.min(frames.length - 1, Math.floor((ticks / durationTicks) * frames.length))

/**
 * Counts the completed passes: position 2500 in a source of 1000 ticks is repetition 2, and a
 * negative position counts as 0.
 */
export const loopAt = (position: Tick, { durationTicks }: VideoAsset): VideoDemand['loop'] => ({
  repetition: Math.max(0, Math.floor(position / durationTicks)),
})

function videoPositionOf(
  use: SourceUse,
  asset: VideoAsset,
  elapsed: Tick,
): { ticks: Tick; loop?: VideoDemand['loop'] } | undefined {
  const { durationTicks } = asset
  if (use.freezeTicks !== undefined) return { ticks: Math.min(durationTicks, use.freezeTicks) }
  // The stretch and loop branches compute their own position but still need this call: it rejects
  // a source without duration and stops where there is nothing to show.
  const ticks = sourceTicksOf(use, elapsed, durationTicks)
  if (ticks === undefined) return undefined
  // Speed and content-in play no part: 200 ticks into a 400-tick use of a 1000-tick source gives
  // 500.
  if (use.mode === 'stretch') return { ticks: (elapsed / use.durationTicks) * durationTicks }
  if (use.mode === 'loop') {
    const looped = wrapContentTicks(elapsed, durationTicks, 'repeat')!
    return { ticks: looped, loop: loopAt(elapsed, asset) }
  }
  const repeats = use.wrap === 'repeat'
  // Counted from the unwrapped position, because the wrapped one lies within a single pass and
  // would lose the count.
  return { ticks, loop: repeats ? loopAt(contentTicksAt(use, elapsed), asset) : undefined }
}

function planVideo(
  use: SourceUse,
  asset: VideoAsset,
  elapsed: Tick,
  fps: number,
): VideoDemand | undefined {
  const isTimelineClip = use.mode === 'clip' || use.mode === 'edge'
  if (isTimelineClip && !isOnFrameGrid(use, use.startTicks, fps)) throw frameGridError(use, fps)
  const position = videoPositionOf(use, asset, elapsed)
  if (!position) return undefined
  return {
    kind: 'video',
    key: use.key,
    asset,
    sourceFrameNumber: frameIndexAtTicks(asset, position.ticks),
    loop: position.loop,
    ...use.viewOf(asset.video),
  }
}

function planImage(use: SourceUse, asset: OpenedMedia, elapsed: Tick): ImageDemand | undefined {
  if (!isPicture(asset)) throw new Error(`Expected image asset for ${use.id}`)
  let sourceFrameNumber = 0
  // Any other pairing, such as a GIF asset used as an image, stays on frame 0.
  if (use.kind === 'gif' && asset.kind === 'gif') {
    const ticks = sourceTicksOf(use, elapsed, asset.durationTicks)
    if (ticks === undefined) return undefined
    sourceFrameNumber = gifFrameIndex(asset, ticks)
  }
  return { kind: 'image', key: use.key, asset, sourceFrameNumber, ...use.viewOf(asset) }
}

function planLottie(use: SourceUse, asset: OpenedMedia, elapsed: Tick): LottieDemand {
  if (isOpenedVideo(asset) || asset.kind !== 'lottie') {
    throw new Error(`Expected Lottie asset for ${use.id}`)
  }
  const { key, overrides = [], palette } = use
  const seconds =
    use.mode === 'stretch'
      ? (elapsed / use.durationTicks) * asset.durationSeconds
      : ticksToSeconds(contentTicksAt(use, elapsed))
  // Wrapping happens inside lottieFrameAt, so this planner has no case that returns nothing.
  const frame = lottieFrameAt(asset, seconds, use.wrap)
  return { kind: 'lottie', key, asset, frame, overrides, palette, scale: use.viewOf(asset).scale }
}

export function planSource(context: PlanningContext, use: SourceUse): PictureDemand | undefined {
  const asset = findAsset(context, use.assetId, use.id)
  if (!asset) return undefined
  const elapsed = shownElapsedOf(context, use)
  if (use.kind === 'lottie') return planLottie(use, asset, elapsed)
  if (use.kind !== 'video') return planImage(use, asset, elapsed)
  if (isOpenedVideo(asset)) return planVideo(use, asset, elapsed, context.project.timeline.fps)
  // A video use whose asset is something else is treated like an absent one, whereas the image and
  // Lottie planners throw on a mismatch.
  context.missing.push({ assetId: use.assetId, itemId: use.id })
  return undefined
}
