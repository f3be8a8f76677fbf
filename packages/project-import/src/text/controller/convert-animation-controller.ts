/*
 * Turns the entry, exit and loop data of an animation controller into phase animations, each phase
 * by itself. The tracks of a phase are first read into channels, then its window of time is worked
 * out, and the keys are stretched over that window. A failing track is reported and left out,
 * whereas a failure in the phase as a whole drops that phase; in both cases the rest goes on.
 * Errors thrown while a phase is converted are caught here and passed to `reportOmission`, so they
 * reach the caller as findings.
 */
import { PhaseAnimation, type Tick } from '@kavrix/editor-document'
import { legacySecondsToTicks } from '@kavrix/engine/catalogue'

import type { ReportIssue } from '../../issues/index.ts'
import { isRecord, listOf, recordOrEmpty, type SavedRecord } from '../../saved-values.ts'
import { reportOmission, reportUnknownFields, UnrepresentableMotion } from './findings.ts'
import { keyTimesOf, type Phase, stepsOf } from './phase-steps.ts'
import { type Channel, readChannel, type RestingClip } from './read-channel.ts'

const DATA_FIELDS = { in: 'animationDataIn', out: 'animationDataOut', loop: 'animationDataLoop' }
const CONTROLLER_FIELDS = new Set([
  ...Object.values(DATA_FIELDS),
  'animationInDuration',
  'animationOutDuration',
  'animationLoopCount',
  'loopSmoothing',
])
const PHASE_FIELDS = new Set([
  'propertyAnimations',
  'offset',
  'outOutOfRange',
  'name',
  'speed',
  'amplification',
  'inOutOfRange',
])

type ClipFacts = { durationTicks: Tick; opacity: number; text?: boolean }

/** The entry, exit and loop motions of a clip, less what poses cannot state exactly. */
export function convertAnimationController(
  controller: unknown,
  clipStyle: unknown,
  report: ReportIssue,
  propertyAnimator: unknown,
  options: ClipFacts,
): PhaseAnimation[] {
  // A controller that is no record yields no animations and no finding.
  if (!isRecord(controller)) return []
  reportUnknownFields(controller, CONTROLLER_FIELDS, '', 'animation controller', report)
  const clip = restingClipOf(recordOrEmpty(clipStyle), recordOrEmpty(propertyAnimator), options)
  return (['in', 'out', 'loop'] as const).flatMap((phase) => {
    const path = DATA_FIELDS[phase]
    if (!controller[path]) return []
    try {
      // Reading comes before the window check, so faulty tracks are reported even if the window
      // turns out to be zero.
      const channels = readChannels(recordOrEmpty(controller[path]), phase, clip, report)
      const windowTicks = windowTicksOf(controller, phase, options.durationTicks)
      if (channels.length === 0 || windowTicks <= 0) return []
      return [animationOf(controller, phase, channels, windowTicks)]
    } catch (error) {
      reportOmission(error, path, phase, undefined, report)
      return []
    }
  })
}

function restingClipOf(style: SavedRecord, animator: SavedRecord, facts: ClipFacts): RestingClip {
  const [x = 0, y = 0] = listOf(style.position).map(Number)
  // A track counts as keyed only if it has at least one keyframe; an empty one does not mark its
  // property.
  const keyed = listOf(animator.tracks)
    .map(recordOrEmpty)
    .filter(({ keyframes }) => listOf(keyframes).length > 0)
  return {
    x,
    y,
    rotation: Number(style.rotation ?? 0),
    opacity: facts.opacity,
    isText: facts.text === true,
    keyframed: new Set(keyed.map(({ property }) => property)),
  }
}

function readChannels(
  data: SavedRecord,
  phase: Phase,
  clip: RestingClip,
  report: ReportIssue,
): Channel[] {
  reportUnknownFields(data, PHASE_FIELDS, DATA_FIELDS[phase], 'animation data', report)
  // Thrown outside the per-track handling below, so it costs the whole phase and not one track.
  if (!Array.isArray(data.propertyAnimations)) throw new Error('Missing property animations')
  // Entries are mapped before any are left out, so `index` stays the stored position that the path
  // names.
  return data.propertyAnimations.map(recordOrEmpty).flatMap((track, index) => {
    const path = `${DATA_FIELDS[phase]}.propertyAnimations[${index}]`
    try {
      return readChannel(track, clip, path, report) ?? []
    } catch (error) {
      reportOmission(error, path, phase, { property: track.property }, report)
      return []
    }
  })
}

function loopCountOf(controller: SavedRecord): number {
  return Number(controller.animationLoopCount ?? 1)
}

function windowTicksOf(controller: SavedRecord, phase: Phase, durationTicks: Tick): number {
  const inTicks = legacySecondsToTicks(controller.animationInDuration)
  const outTicks = legacySecondsToTicks(controller.animationOutDuration)
  if (phase !== 'loop') return phase === 'in' ? inTicks : outTicks
  const count = loopCountOf(controller)
  // The passes share what entry and exit leave: a 4 s clip with 1 s of entry and 2 passes gives
  // 1.5 s. An entry and exit longer than the clip give 0, as does a count that is zero, negative
  // or NaN, and the caller then makes no animation.
  return count > 0 ? Math.max(0, durationTicks - inTicks - outTicks) / count : 0
}

function animationOf(
  controller: SavedRecord,
  phase: Phase,
  channels: readonly Channel[],
  windowTicks: number,
): PhaseAnimation {
  // Distinct times are counted, so two keys at the same time are too few. `stepsOf` divides by the
  // span between the first and last time and relies on this check.
  const times = keyTimesOf(channels)
  if (times.length < 2) {
    const message = `Generic ${phase} animation has no key span to stretch over its window`
    throw new UnrepresentableMotion('single-key', message)
  }
  if (phase === 'loop') expectEvenLoop(controller)
  if (phase === 'in') expectEntryToSettle(controller, channels)
  const steps = stepsOf(phase, channels, times, windowTicks)
  // A refusal by the schema becomes a finding with a reason, for example when two keys round to
  // the same tick.
  const result = PhaseAnimation.safeParse(
    phase === 'loop'
      ? { phase, periodTicks: windowTicks, mirror: false, steps }
      : { phase, durationTicks: windowTicks, steps },
  )
  if (result.success) return result.data
  throw new UnrepresentableMotion(
    'invalid-steps',
    result.error.issues[0]?.message ?? 'Invalid steps',
  )
}

function expectEvenLoop(controller: SavedRecord): void {
  const { offset = 0, outOutOfRange } = recordOrEmpty(controller.animationDataLoop)
  // The comparison is strict, so a stored null or '0' counts as an offset too.
  if (offset !== 0) {
    throw new UnrepresentableMotion('loop-offset', 'Generic loop starts inside its key span')
  }
  // With a single pass there is nothing to repeat, so a count of 1 needs no 'loop' setting.
  if (outOutOfRange !== 'loop' && loopCountOf(controller) !== 1) {
    throw new UnrepresentableMotion('loop-once', 'Generic loop plays its keys once and then rests')
  }
}

/**
 * Refuses an entry that would have to keep its last pose after the window. With exit or loop data
 * present the check does not apply, and a last key with an empty pose is already at rest, so
 * holding it changes nothing.
 */
function expectEntryToSettle(controller: SavedRecord, channels: readonly Channel[]): void {
  const isAlone = !controller.animationDataOut && !controller.animationDataLoop
  const holds = recordOrEmpty(controller.animationDataIn).outOutOfRange === 'extend'
  if (isAlone && holds && channels.some(({ keys }) => Object.keys(keys.at(-1)!.pose).length > 0)) {
    const message = 'Generic in animation holds its last key for the rest of the clip'
    throw new UnrepresentableMotion('hold-after-window', message)
  }
}
