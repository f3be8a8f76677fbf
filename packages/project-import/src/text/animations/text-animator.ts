/*
 * Converts one stored text animator into a timed animation, throwing on the first fault. Field
 * names are checked before anything is read, then the split, the times, the pose and the easing
 * are worked out, and the schema validates the result. The stored properties become one step, and
 * `stepsOf` adds a second where a whole text loses part of its time to the stagger.
 */
import { type Easing, type Tick, TimedTextAnimation } from '@kavrix/editor-document'
import {
  animatorRestPose,
  assertKnownFields,
  legacySecondsToTicks,
  normalizeTextColor,
} from '@kavrix/engine/catalogue'

import { listOf, recordOrEmpty, type SavedRecord } from '../../saved-values.ts'
import { validated } from '../validated.ts'
import { DEFAULT_STAGGER, splitOf } from './animator-split.ts'
import { convertTextEasing } from './text-easing.ts'

const ANIMATOR_FIELDS = new Set([
  'id',
  'enabled',
  'phase',
  'selector',
  'selectors',
  'properties',
  'duration',
  'delay',
  'label',
  'timeEasing',
  'timeGsapEase',
  'stagger',
  'staggerEasing',
  'staggerGsapEase',
  'staggerReverse',
  'loopStagger',
  'loopMirror',
  'anchorGrouping',
  'groupingAlignment',
])
const RANGE_FIELDS = new Set([
  'kind',
  'basedOn',
  'start',
  'end',
  'offset',
  'feather',
  'shape',
  'easeHigh',
  'easeLow',
  'mode',
  'amount',
  'randomizeOrder',
  'randomSeed',
  'easing',
  'gsapEase',
])
/**
 * A wiggly selector has no `basedOn`, so giving one is refused as an unknown field.
 */
const WIGGLY_FIELDS = new Set([
  'kind',
  'mode',
  'maxAmount',
  'minAmount',
  'wigglesPerSecond',
  'correlation',
  'randomSeed',
])

type Step = { atTicks: Tick; pose: SavedRecord; easing: Easing }

/** One stored animator; the clip supplies the default pivot and the preset ids. Throws on a fault. */
export function convertTextAnimator(stored: unknown, clip: SavedRecord = {}): TimedTextAnimation {
  const animator = recordOrEmpty(stored)
  expectKnownFields(animator)
  const { id, phase, label } = animator
  const split = splitOf(animator, clip)
  const lengthTicks = legacySecondsToTicks(animator.duration)
  const mirror = animator.loopMirror !== false
  // A mirrored loop reaches its pose halfway and returns in the second half: 2 s gives a peak at 1
  // s. Rounding down keeps the tick whole for an odd length.
  const peakTicks = phase === 'loop' && mirror ? Math.floor(lengthTicks / 2) : lengthTicks
  const step = {
    atTicks: phase === 'in' ? 0 : peakTicks,
    pose: poseOf(recordOrEmpty(animator.properties)),
    easing: convertTextEasing(animator.timeEasing, animator.timeGsapEase),
  }

  // The share of the time that a stagger keeps for later pieces is lost on a text that is one piece.
  const stagger = Number(animator.stagger ?? DEFAULT_STAGGER)
  const isShortened = split.by === 'whole' && phase !== 'loop' && stagger > 0
  // With 1 s and a stagger of 0.25, 0.75 s remain for the motion.
  const movingTicks = isShortened ? Math.round(lengthTicks * (1 - stagger)) : lengthTicks
  // An entry left with no moving time is disabled, while an exit in the same state keeps its
  // single step at the end.
  const neverMoves = isShortened && phase === 'in' && movingTicks === 0
  const presetIds = recordOrEmpty(clip.sourcePresetIds)
  // The phase is unchecked stored data up to this point, so the schema is what refuses an unknown
  // one. `disabled` ends up true or undefined, not false.
  return validated(TimedTextAnimation, {
    kind: 'timed',
    phase,
    id,
    presetId: presetIds[String(phase)],
    ...(phase === 'loop' ? { periodTicks: lengthTicks, mirror } : { durationTicks: lengthTicks }),
    delayTicks: legacySecondsToTicks(animator.delay),
    disabled: animator.enabled === false || neverMoves || undefined,
    label,
    steps: stepsOf(step, phase, lengthTicks, movingTicks),
    split,
  })
}

function expectKnownFields(animator: SavedRecord): void {
  assertKnownFields(animator, ANIMATOR_FIELDS, 'text animator')
  assertKnownFields(recordOrEmpty(animator.selector), RANGE_FIELDS, 'range selector')
  for (const extra of listOf(animator.selectors).map(recordOrEmpty)) {
    assertKnownFields(
      extra,
      extra.kind === 'wiggly' ? WIGGLY_FIELDS : RANGE_FIELDS,
      'extra selector',
    )
  }
}

function poseOf(properties: SavedRecord): SavedRecord {
  // An empty record passes this test as well, so a pose without motion still holds one neutral
  // property.
  if (Object.keys(properties).every((field) => field === 'charRange'))
    return { ...properties, x: 0 }
  const { fillColor } = properties
  if (fillColor === undefined) return properties
  return { ...properties, fillColor: normalizeTextColor(fillColor) }
}

function stepsOf(step: Step, phase: unknown, lengthTicks: Tick, movingTicks: Tick): Step[] {
  // Zero leaves no room for a second step, and the full length means nothing was shortened, so
  // both keep the single step.
  if (movingTicks === 0 || movingTicks >= lengthTicks) return [step]
  if (phase === 'in') {
    // The entry goes from its pose to rest by `movingTicks` and has no further step for the time
    // left.
    return [step, { atTicks: movingTicks, pose: animatorRestPose(step.pose), easing: 'linear' }]
  }
  // Both steps carry the same pose. For 1 s with 0.75 s of moving time they sit at 0.25 s and 1 s.
  return [
    { ...step, atTicks: lengthTicks - movingTicks },
    { ...step, easing: 'linear' },
  ]
}
