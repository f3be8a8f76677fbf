/*
 * Applies scheduled animations to one element of a text. startOf finds when each begins for this
 * element, relativePhasesOverlap looks for entries and exits that collide, and poseOf evaluates
 * the rest against the current pose. Every animation starts from that same current pose, so where
 * two set one property, the later in the list wins and they don't add up.
 */
import type { Tick } from '../time.ts'
import { mapPoseNumbers, neutralOf } from './blend-poses.ts'
import { evaluateTextAnimator } from './evaluate-animator.ts'
import type { Pose } from './pose.ts'
import type { ScheduledTextAnimation, TextSchedule } from './text-animation.ts'
import { WHOLE } from './windows.ts'

/** Older projects drew overlapping spacing animations in a way that cannot be repeated. */
const SPACING_OVERLAP = 'MAIN_BUG_LEGACY_TEXT_SPACING_OVERLAP_HISTORY'

/** The pose of one element after the animations that are scheduled for it. */
export function evaluateScheduledAnimations(
  animations: readonly ScheduledTextAnimation[],
  elapsedTicks: Tick,
  durationTicks: Tick,
  contentTicks: number,
  index: number,
  total: number,
  currentPose: Pose,
): { pose: Pose; issues: string[] } {
  if (total === 0) return { pose: currentPose, issues: [] }
  const scheduled = animations
    .filter((animation) => !animation.disabled)
    .map((animation) => ({
      animation,
      startTicks: startOf(animation, durationTicks, index, total),
    }))
  const overlaps = relativePhasesOverlap(scheduled)
  const pose = { ...currentPose }
  for (const { animation, startTicks } of scheduled) {
    const localTicks = elapsedTicks - startTicks
    // Only relative animations are dropped when they overlap. Absolute ones still apply, and the
    // issue is reported beside the pose.
    if (overlaps && animation.coordinates === 'relative') continue
    // An exit does nothing before it starts. An entry does act early, as poseOf then holds it at
    // its first moment.
    if (animation.phase === 'out' && localTicks <= 0) continue
    Object.assign(pose, poseOf(animation, localTicks, contentTicks, index, currentPose))
  }
  return { pose, issues: overlaps ? [SPACING_OVERLAP] : [] }
}

function startOf(
  { schedule, split }: ScheduledTextAnimation,
  durationTicks: Tick,
  index: number,
  total: number,
): Tick {
  const earliest = ({
    edge,
    offsetTicks,
    perGapTicks,
  }: Pick<TextSchedule, 'edge' | 'offsetTicks' | 'perGapTicks'>) =>
    (edge === 'end' ? durationTicks : 0) + offsetTicks + (total - 1) * perGapTicks
  const { eachTicks, gapTriangleTicks = 0, indexTriangleTicks = 0, floor } = schedule
  const isReversed = split.by !== 'whole' && split.stagger.reverse
  // The triangle terms let gaps grow steadily. For index 2 of 4, with 10 ticks each, an index
  // triangle of 1 and nothing else, the start is 20 + 3 = 23. A gap triangle of 1 would add 6 for
  // every element.
  return (
    Math.max(earliest(schedule), floor ? earliest(floor) : -Infinity) +
    eachTicks * (isReversed ? total - 1 - index : index) +
    ((total * (total - 1)) / 2) * gapTriangleTicks +
    ((index * (index + 1)) / 2) * indexTriangleTicks
  )
}

type Scheduled = { animation: ScheduledTextAnimation; startTicks: Tick }

function relativePhasesOverlap(scheduled: readonly Scheduled[]): boolean {
  const relative = scheduled.filter(({ animation }) => animation.coordinates === 'relative')
  const entries = relative.filter(({ animation }) => animation.phase === 'in')
  const exits = relative.filter(({ animation }) => animation.phase === 'out')
  // An entry from 0 to 100 collides with an exit at 80, but not with one at exactly 100.
  return exits.some((exit) =>
    entries.some((entry) => exit.startTicks < entry.startTicks + entry.animation.durationTicks),
  )
}

function poseOf(
  animation: ScheduledTextAnimation,
  localTicks: Tick,
  contentTicks: number,
  index: number,
  currentPose: Pose,
): Pose {
  const { phase, durationTicks, coordinates } = animation
  // Steps are stored as changes from the current pose. For an absolute x of 10 on a current x of
  // 30, the step holds -20, and adding the current value below gives 10 again. A relative 10 stays
  // as it is and gives 40.
  const steps = animation.steps.map(({ indexPose = {}, ...step }) => ({
    ...step,
    pose: mapPoseNumbers(step.pose, (value, property) => {
      const neutral = neutralOf(property)
      const current = coordinates === 'absolute' ? (currentPose[property] ?? neutral) : neutral
      return value + index * (indexPose[property] ?? 0) - (current - neutral)
    }),
  }))
  // The time is held within the phase, so an entry shows its start before it begins and an exit
  // its end afterwards.
  const result = evaluateTextAnimator(
    { phase, durationTicks, steps },
    { elapsedTicks: Math.min(durationTicks, Math.max(0, localTicks)), durationTicks, contentTicks },
    WHOLE,
    { inEnd: durationTicks, outStart: 0, scale: 1 },
  )
  if (!result) return {}
  // At this limit rotation stays exact; in motion it is rounded like the other values.
  const isAtItsLimit = phase === 'in' ? localTicks <= 0 : localTicks >= durationTicks
  return mapPoseNumbers(result.pose, (value, property) => {
    const neutral = neutralOf(property)
    // A weight of 0 leaves the current value, and 1 applies the whole change.
    const moved = (currentPose[property] ?? neutral) + (value - neutral) * result.weight
    if (property === 'rotation') return isAtItsLimit ? moved : roundDegrees(moved, 5)
    if (property === 'skewX' || property === 'skewY') return roundDegrees(moved, 6)
    return roundTo(moved, 6)
  })
}

/** Rounds an angle by its radians, in which it is drawn. */
function roundDegrees(degrees: number, decimals: number): number {
  return (roundTo((degrees * Math.PI) / 180, decimals) * 180) / Math.PI
}

function roundTo(value: number, decimals: number): number {
  return Math.round(value * 10 ** decimals) / 10 ** decimals
}
