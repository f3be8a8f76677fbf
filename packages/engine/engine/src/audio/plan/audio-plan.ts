/*
 * Describes the sounds of a timeline as plain items and computes their gain over time. Inputs are
 * filled up with defaults as they enter a plan. When a plan changes, comparing the old and new
 * item tells whether a playing sound can stay, needs new gains or has to be replaced.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Easing, Tick } from '@kavrix/editor-document'
import { applyEasing } from '@kavrix/editor-document'

import type { AudioSampleSource } from '../../containers/index.ts'

/** One sound on the timeline. */
export type AudioPlanItem = {
  id: string
  source: AudioSampleSource
  timelineStartTicks: Tick
  durationTicks: Tick
  sourceStartTicks: Tick
  speed: number
  preservePitch: boolean
  gain: number
  muted: boolean
  fadeInSeconds: number
  fadeOutSeconds: number
  fadeInEasing: Easing
  fadeOutEasing: Easing
  /** What the fades refer to: longer than the item when it is cut out of a longer sound. */
  envelopeStartTicks: Tick
  envelopeDurationTicks: Tick
}

type RequiredField = 'id' | 'source' | 'timelineStartTicks' | 'durationTicks' | 'sourceStartTicks'
export type AudioPlanItemInput = Pick<AudioPlanItem, RequiredField> & Partial<AudioPlanItem>

export type AudioPlan = { durationTicks: Tick; items: AudioPlanItem[] }

/**
 * The item is spread last so that its fields win over the defaults. By default the envelope covers
 * the item itself.
 */
export const normalizeAudioItem = (item: AudioPlanItemInput): AudioPlanItem => ({
  speed: 1,
  preservePitch: true,
  gain: 1,
  muted: false,
  fadeInSeconds: 0,
  fadeOutSeconds: 0,
  fadeInEasing: 'linear',
  fadeOutEasing: 'linear',
  envelopeStartTicks: item.timelineStartTicks,
  envelopeDurationTicks: item.durationTicks,
  ...item,
})

export const emptyAudioPlan = (durationTicks: Tick = 0): AudioPlan => ({ durationTicks, items: [] })

/**
 * Returns a new plan and leaves the given one as it was. The duration only grows: a 2 s item in a
 * 5 s plan keeps 5 s.
 */
export const addAudioPlanItem = (plan: AudioPlan, input: AudioPlanItemInput): AudioPlan => {
  const item = normalizeAudioItem(input)
  const end = item.timelineStartTicks + item.durationTicks
  return { durationTicks: Math.max(plan.durationTicks, end), items: [...plan.items, item] }
}

export type ItemDifference = 'remove' | 'replace' | 'gain' | 'unchanged'

const SOUND_FIELDS = [
  'id',
  'timelineStartTicks',
  'sourceStartTicks',
  'durationTicks',
  'speed',
  'preservePitch',
] as const

export const GAIN_FIELDS = [
  'gain',
  'muted',
  'fadeInSeconds',
  'fadeOutSeconds',
  'fadeInEasing',
  'fadeOutEasing',
  'envelopeStartTicks',
  'envelopeDurationTicks',
] as const

/** What has to be done to a sound that plays when its item changes. */
export const diffAudioItem = (
  running: AudioPlanItem,
  next: AudioPlanItem | undefined,
): ItemDifference => {
  if (!next) return 'remove'
  const isOtherSource =
    running.source.id !== next.source.id || running.source.version !== next.source.version
  if (isOtherSource || SOUND_FIELDS.some((field) => running[field] !== next[field])) {
    return 'replace'
  }
  // Compared by content, so easings that are equal but separate objects do not count as a change.
  const isSameGain = GAIN_FIELDS.every(
    (field) => JSON.stringify(running[field]) === JSON.stringify(next[field]),
  )
  return isSameGain ? 'unchanged' : 'gain'
}

/**
 * Without a fade the factor is 1. Otherwise progress is clamped: 0.05 s into a 0.2 s fade eases
 * 0.25, and times outside give 0 or 1 as progress.
 */
const fadeAt = (seconds: number, fadeSeconds: number, easing: Easing): number =>
  fadeSeconds > 0 ? applyEasing(easing, Math.min(1, Math.max(0, seconds / fadeSeconds))) : 1

/** The gain of an item at a time of the timeline, fades included. */
export const envelopeGainAt = (item: AudioPlanItem, ticks: Tick): number => {
  if (item.muted) return 0
  const elapsed = (ticks - item.envelopeStartTicks) / TICKS_PER_SECOND
  const length = item.envelopeDurationTicks / TICKS_PER_SECOND
  // A fade is never longer than the envelope, and overlapping fades multiply. With linear easing,
  // 3.5 s into a 4 s envelope with a 1 s fade-out, the factor is 0.5.
  const fadeIn = fadeAt(elapsed, Math.min(length, item.fadeInSeconds), item.fadeInEasing)
  const fadeOut = fadeAt(
    length - elapsed,
    Math.min(length, item.fadeOutSeconds),
    item.fadeOutEasing,
  )
  return item.gain * fadeIn * fadeOut
}

export const hasFade = ({ fadeInSeconds, fadeOutSeconds }: AudioPlanItem): boolean =>
  fadeInSeconds > 0 || fadeOutSeconds > 0
