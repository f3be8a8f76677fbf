import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import type { AudioPlanItem } from '../plan/audio-plan.ts'

/** The part of an item's source that sounds from a time of the timeline on. */
export type AudioItemSpan = {
  sourceMinTicks: Tick
  sourceMaxTicks: Tick
  startSourceTicks: Tick
  startTimelineTicks: Tick
  /** Frames of the output that the span fills. */
  frameCount: number
  /** Added to packet times, so that decoders never see negative ones. */
  decodeBiasTicks: Tick
  nextSampleIndex: number
}

/** Decoders need some sound before the first that is heard, to be in tune with the file. */
const PREROLL_TICKS = Math.round(0.18 * TICKS_PER_SECOND)

export const sourceEndOf = (item: AudioPlanItem): Tick =>
  Math.min(item.sourceStartTicks + item.durationTicks * item.speed, item.source.durationTicks)

const clamp = (value: number, least: number, most: number): number =>
  Math.max(least, Math.min(most, value))

export const audioItemSpan = (item: AudioPlanItem, ticks: Tick, rate: number): AudioItemSpan => {
  const { source, speed, timelineStartTicks, sourceStartTicks } = item
  const sourceMinTicks = Math.max(0, sourceStartTicks)
  const sourceMaxTicks = Math.max(sourceMinTicks, sourceEndOf(item))
  const wanted =
    ticks > timelineStartTicks
      ? sourceStartTicks + (ticks - timelineStartTicks) * speed
      : sourceMinTicks
  const startSourceTicks = clamp(wanted, sourceMinTicks, sourceMaxTicks)
  const startTimelineTicks = timelineStartTicks + (startSourceTicks - sourceStartTicks) / speed
  const endTimelineTicks = startTimelineTicks + (sourceMaxTicks - startSourceTicks) / speed
  const frameOf = (time: number): number => Math.round((time * rate) / TICKS_PER_SECOND)
  return {
    sourceMinTicks,
    sourceMaxTicks,
    startSourceTicks,
    startTimelineTicks,
    frameCount: frameOf(endTimelineTicks) - frameOf(startTimelineTicks),
    decodeBiasTicks: Math.max(0, -(source.sampleAt(0)?.timestampTicks ?? 0)),
    nextSampleIndex: source.firstSampleAtTicks(Math.max(0, startSourceTicks - PREROLL_TICKS)),
  }
}
