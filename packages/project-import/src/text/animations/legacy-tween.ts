/*
 * Converts the older editor's tween on a text clip into scheduled animations, with issues for what
 * cannot be carried over. The record is checked and its easing converted first, and any refusal
 * there returns no animations at all. What remains splits in two: motionsOf animates the pose
 * fields in absolute coordinates, and spacingsOf turns letter spacing into relative x shifts that
 * grow with the character's index. Both take their tick values from timesOf, so entry and exit
 * timing stay in step.
 */
import {
  type Easing,
  type Pose,
  type ScheduledTextAnimation,
  secondsToTicks,
  type TextSchedule,
  type TextSplit,
  TICKS_PER_SECOND,
} from '@kavrix/editor-document'

import { errorMessageOf, type ImportIssue } from '../../issues/index.ts'
import { isRecord } from '../../saved-values.ts'
import { type Tween, TWEEN_UNITS, tweenFaultsOf } from './read-tween.ts'
import { convertTextEasing } from './text-easing.ts'

const FROM_THE_START = { edge: 'start', offsetTicks: 0, perGapTicks: 0 } as const
/** How long the letters take to snap back once their spacing has played out. */
const SPACING_RESET_TICKS = TICKS_PER_SECOND / 100

type ConvertedTween = { animations: ScheduledTextAnimation[]; issues: ImportIssue[] }

/** The tween of a text clip as scheduled animations, which the caller validates. */
export function convertLegacyTextAnimation(record: unknown): ConvertedTween {
  if (record === undefined || record === null) return refused([])
  if (!isRecord(record)) {
    const message = 'Expected an animation object'
    return refused([{ code: 'invalid-legacy-text-animation', path: '', message }])
  }
  // All faults are gathered before refusing, so one import reports them together. The cast to
  // `Tween` below relies on this check.
  const faults = [...tweenFaultsOf(record)]
  if (faults.length > 0) return refused(faults)
  const tween = record as Tween
  // Without an entry or an exit nothing is animated, so a random order does no harm and is let
  // through.
  if (tween.randomize && (tween.in || tween.out)) {
    const message =
      'The older editor shuffles the characters by an unseeded random draw and keeps no order or seed'
    return refused([{ code: 'legacy-text-unseeded-random-order', path: 'randomize', message }])
  }
  let easing: Easing
  try {
    easing = convertTextEasing(undefined, tween.ease ?? 'power1.out')
  } catch (error) {
    const details = { easing: String(tween.ease) }
    return refused([
      { code: 'unknown-easing', path: 'ease', message: errorMessageOf(error), details },
    ])
  }
  return convertSoundTween(tween, easing)
}

function refused(issues: ImportIssue[]): ConvertedTween {
  return { animations: [], issues }
}

function convertSoundTween(tween: Tween, easing: Easing): ConvertedTween {
  // Letter spacing also moves characters along x, so the two clash once there is an entry or exit.
  // Both are dropped, while the other pose fields are still converted.
  const collides = spacesLetters(tween) && tween.x !== undefined && (tween.in || tween.out)
  const pose = poseOf(collides ? { ...tween, x: undefined } : tween)
  const animations = Object.keys(pose).length > 0 ? [...motionsOf(tween, pose, easing)] : []
  if (collides) {
    const message =
      'Concurrent GSAP X tweens capture different starting values depending on seek history; X and spacing were dropped'
    return { animations, issues: [{ code: 'legacy-text-spacing-collision', path: 'x', message }] }
  }
  if (spacesLetters(tween)) {
    // Spacing without a stored ease runs linearly, whereas the other motions fall back to
    // "power1.out".
    animations.push(...spacingsOf(tween, tween.ease === undefined ? 'linear' : easing))
  }
  return { animations, issues: [] }
}

function spacesLetters({ letterSpacing, container }: Tween): boolean {
  return letterSpacing !== undefined && container === 'chars'
}

function poseOf({ x, y, rotation, skewX, skewY, alpha, scale, scaleX, scaleY }: Tween): Pose {
  // A single-axis scale wins over the common one: scale 2 with scaleX 1 gives scaleX 1 and scaleY
  // 2.
  const scales = { scaleX: scaleX ?? scale, scaleY: scaleY ?? scale }
  const fields = Object.entries({ x, y, rotation, skewX, skewY, opacity: alpha, ...scales })
  return Object.fromEntries(fields.filter(([, value]) => value !== undefined))
}

/**
 * A negative stagger counts as zero between characters. Its size survives only in the gap triangle
 * of a letter-spaced entry: a stagger of -0.1 s gives `eachTicks` 0 and a triangle of 0.1 s.
 */
function timesOf(tween: Tween) {
  const hasGaps = spacesLetters(tween) && tween.in
  return {
    durationTicks: secondsToTicks(tween.duration),
    eachTicks: secondsToTicks(Math.max(0, tween.stagger)),
    gapTriangleTicks: hasGaps ? secondsToTicks(Math.max(0, -tween.stagger)) : 0,
    outDelayTicks:
      tween.outDelay === undefined ? undefined : secondsToTicks(Math.max(0, tween.outDelay)),
    /** The older editor reserved room for the entry a second time at the end. */
    passes: tween.in ? 2 : 1,
  }
}

function splitOf({ container }: Tween, reverse = false): TextSplit {
  const range = {
    start: 0,
    end: 100,
    offset: 0,
    amount: 100,
    feather: 0,
    easeLow: 0,
    easeHigh: 100,
  }
  return {
    by: TWEEN_UNITS[container],
    pivot: 'self',
    selector: { ...range, shape: 'square', mode: 'add', order: 'forward' },
    stagger: { amount: 0, easing: 'linear', reverse },
  }
}

function* motionsOf(tween: Tween, pose: Pose, easing: Easing): Generator<ScheduledTextAnimation> {
  const { durationTicks, eachTicks, gapTriangleTicks, outDelayTicks, passes } = timesOf(tween)
  const shared = { kind: 'scheduled', presetId: tween.id, coordinates: 'absolute' } as const
  if (tween.in) {
    yield {
      ...shared,
      phase: 'in',
      durationTicks,
      split: splitOf(tween),
      schedule: { ...FROM_THE_START, eachTicks, gapTriangleTicks },
      steps: [{ atTicks: 0, pose, easing }],
    }
  }
  if (!tween.out) return
  // After an entry the floor lies past its end: the duration plus one stagger for each gap.
  const floor = tween.in
    ? { ...FROM_THE_START, offsetTicks: durationTicks, perGapTicks: eachTicks }
    : FROM_THE_START
  // Without a delay the exit is placed back from the end. A duration of 1 s and stagger of 0.1 s
  // put it 1.2 s before the end with an entry and 1.1 s without, plus 0.1 s for each gap. A delay
  // counts forward from the floor instead.
  const start =
    outDelayTicks === undefined
      ? beforeTheEnd(durationTicks + passes * eachTicks, eachTicks)
      : { ...floor, offsetTicks: floor.offsetTicks + outDelayTicks }
  yield {
    ...shared,
    phase: 'out',
    durationTicks,
    split: splitOf(tween, tween.reverse),
    schedule: { ...start, floor, eachTicks, gapTriangleTicks },
    steps: [{ atTicks: durationTicks, pose, easing }],
  }
}

function* spacingsOf(tween: Tween, easing: Easing): Generator<ScheduledTextAnimation> {
  const { durationTicks, eachTicks, gapTriangleTicks, outDelayTicks, passes } = timesOf(tween)
  // A zero duration becomes one second for the spacing, though not for the motions.
  const lengthTicks = durationTicks || TICKS_PER_SECOND
  const shared = { kind: 'scheduled', presetId: tween.id, coordinates: 'relative' } as const
  const spread = { pose: { x: 0 }, indexPose: { x: tween.letterSpacing }, easing }
  if (tween.in) {
    // Subtracting from zero keeps a zero triangle from turning into minus zero.
    const triangles = { gapTriangleTicks, indexTriangleTicks: 0 - gapTriangleTicks }
    yield {
      ...shared,
      phase: 'in',
      durationTicks: lengthTicks,
      split: splitOf(tween),
      schedule: { ...FROM_THE_START, eachTicks, ...triangles },
      steps: [{ atTicks: 0, ...spread }],
    }
  }
  if (!tween.out) return
  // Here the whole length is counted once per pass: 1 s with a 0.1 s stagger and an entry starts
  // 2.2 s before the end, plus 0.2 s per gap.
  const start =
    outDelayTicks === undefined
      ? beforeTheEnd(passes * (durationTicks + eachTicks), passes * eachTicks)
      : { ...FROM_THE_START, offsetTicks: outDelayTicks }
  // The phase is a hundredth of a second longer than the spread, which leaves room for the last
  // step to bring x back to 0.
  const resetTicks = lengthTicks + SPACING_RESET_TICKS
  yield {
    ...shared,
    phase: 'out',
    durationTicks: resetTicks,
    split: splitOf(tween),
    schedule: { ...start, floor: FROM_THE_START, eachTicks },
    steps: [
      { atTicks: lengthTicks, ...spread },
      { atTicks: resetTicks, pose: { x: 0 }, easing: 'linear' },
    ],
  }
}

/**
 * Offsets from the end are negative; `0 - ticks` does that without giving minus zero for 0.
 */
function beforeTheEnd(ticks: number, perGapTicks: number): NonNullable<TextSchedule['floor']> {
  return { edge: 'end', offsetTicks: 0 - ticks, perGapTicks: 0 - perGapTicks }
}
