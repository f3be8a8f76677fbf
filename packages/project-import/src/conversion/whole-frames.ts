import {
  contentTicksAt,
  isOnFrameGrid,
  type Layer,
  type Tick,
  type TimelineItem,
  type VideoClip,
  walkItems,
} from '@kavrix/editor-document'

import { isTransitionItem } from './assemble.ts'
import type { ConversionState } from './conversion-state.ts'
import { itemExtent } from './groups/item-extent.ts'
import { holdsFirstFrame, retime, speedOf, type TimedItem } from './retime-item.ts'
import { savedGapOf } from './saved-gap.ts'

type Placed = {
  item: TimelineItem
  from: Tick
  to: Tick
  /** The item itself, or those of a group. They can be drawn on whole frames only. */
  videos: VideoClip[]
}

/**
 * The rules of the main track may have put a video between two frames. It moves to the nearest ones.
 * What was saved right beside it still is: other videos move along, and anything else lasts a part of
 * a frame longer or shorter.
 */
export function settleOnWholeFrames(
  state: ConversionState,
  layers: readonly Layer[],
  mainLayer: Layer | undefined,
): void {
  for (const layer of layers) {
    const { covers = [], items = [] } = Object.groupBy(layer.clips, (item) =>
      isTransitionItem(state, item) ? 'covers' : 'items',
    )
    for (const cover of covers) settleSequence(state, [placedOf(state, cover)])
    const row = items
      .map((item) => placedOf(state, item))
      .sort((one, other) => one.from - other.from)
    const sequences = layer === mainLayer ? [row] : sequencesOf(state, row)
    for (const sequence of sequences) settleSequence(state, sequence)
  }
}

function placedOf(state: ConversionState, item: TimelineItem): Placed {
  const videos = [...walkItems([item])].flatMap((span) =>
    span.item.kind === 'video' ? span.item : [],
  )
  return { item, ...itemExtent(state, item), videos }
}

/** Splits a row where items were not saved one right after the other. */
function sequencesOf(state: ConversionState, row: readonly Placed[]): Placed[][] {
  const sequences: Placed[][] = []
  for (const next of row) {
    const previous = sequences.at(-1)?.at(-1)
    if (previous && wereSavedJoined(state, previous, next)) sequences.at(-1)!.push(next)
    else sequences.push([next])
  }
  return sequences
}

function wereSavedJoined(state: ConversionState, previous: Placed, next: Placed): boolean {
  const gap = Math.abs(next.from - previous.to)
  return gap === 0 || (gap < state.frameTicks && savedGapOf(state, previous.item, next.item) === 0)
}

function settleSequence(state: ConversionState, sequence: readonly Placed[]): void {
  const cuts = cutsOf(state, sequence)
  let start = cuts[0]!
  for (const [index, placed] of sequence.entries()) {
    const wasPushed = start !== cuts[index]
    let end = cuts[index + 1]!
    if (wasPushed && placed.videos.length > 0) end = nearestFrame(state, end)
    // What lasts less than a frame may have lost its place to its neighbours.
    if (end <= start) end = (Math.floor(start / state.frameTicks) + 1) * state.frameTicks
    if (start !== placed.from || end !== placed.to || isOffGrid(state, placed)) {
      place(state, placed, start, end)
    }
    start = end
  }
}

/** Where the items of a sequence are to meet, with its start and its end. */
function cutsOf(state: ConversionState, sequence: readonly Placed[]): Tick[] {
  const cuts = [{ ticks: sequence[0]?.from ?? 0, isMoved: false }]
  for (const [index, { to, videos }] of sequence.entries()) {
    const next = sequence[index + 1]
    const isStiff = videos.length > 0
    const isParted = next !== undefined && next.videos.length > 0 && next.from !== to
    cuts.push({ ticks: next && !isStiff ? next.from : to, isMoved: isStiff && isParted })
  }
  for (const [index, placed] of sequence.entries()) {
    if (isOffGrid(state, placed)) cuts[index]!.isMoved = cuts[index + 1]!.isMoved = true
  }
  // A video goes on lasting whole frames only when both of its ends move.
  const spread = (from: number, to: number) => (cuts[to]!.isMoved ||= cuts[from]!.isMoved)
  const stiff = [...sequence.keys()].filter((index) => sequence[index]!.videos.length > 0)
  for (const index of stiff) spread(index, index + 1)
  for (const index of stiff.toReversed()) spread(index + 1, index)
  return cuts.map(({ ticks, isMoved }) => (isMoved ? nearestFrame(state, ticks) : ticks))
}

function nearestFrame({ frameTicks }: ConversionState, ticks: Tick): Tick {
  return Math.round(ticks / frameTicks) * frameTicks
}

function isOffGrid({ fps }: ConversionState, { videos }: Placed): boolean {
  return videos.some((video) => !isOnFrameGrid(video, video.startTicks, fps))
}

function place(state: ConversionState, placed: Placed, from: Tick, to: Tick): void {
  const { item, videos } = placed
  if (item.kind !== 'group') return placeTimed(item, from, to)
  const unit = videos.length > 0 ? state.frameTicks : 1
  const settled = (ticks: Tick) => (videos.length > 0 ? nearestFrame(state, ticks) : ticks)
  for (const child of item.children.map((each) => placedOf(state, each))) {
    const wanted = child.from === placed.from ? from : settled(child.from)
    const start = clamped(wanted, from, to - unit)
    const end = child.to === placed.to ? to : settled(child.to)
    place(state, child, start, clamped(end, start + unit, to))
  }
  if (item.children.length === 0) {
    item.startTicks = from
    item.durationTicks = to - from
  }
}

function clamped(value: number, least: number, most: number): number {
  return Math.min(most, Math.max(least, value))
}

function placeTimed(item: TimedItem, from: Tick, to: Tick): void {
  // At its own speed a video's material starts on a frame already.
  const isSettled = item.kind === 'video' && speedOf(item) === 1
  const contentInTicks = Math.round(contentTicksAt(item, from - item.startTicks))
  const isBlank = contentInTicks < 0 && !holdsFirstFrame(item)
  retime(item, from, to, isSettled || isBlank ? item.contentInTicks : contentInTicks)
}
