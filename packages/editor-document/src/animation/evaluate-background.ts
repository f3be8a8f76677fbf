/*
 * Works out one pose for a text background from its loop, entry and exit. phasesWithin fits each
 * phase to the duration and gives it a window of its own, evaluateTextAnimator evaluates it in
 * "tween" mode, and the results are combined. The phases don't exclude each other, so several may
 * act at once.
 */
import type { Tick } from '../time.ts'
import { evaluateTextAnimator } from './evaluate-animator.ts'
import type { BackgroundAnimation } from './phase-animation.ts'
import type { BackgroundPose, AnimationStep } from './pose.ts'
import { type AnimationWindows, type PhaseMotion, WHOLE } from './windows.ts'

/** How a text background stands at a time; nothing while none of its phases acts. */
export function evaluateBackgroundAnimation(
  animation: BackgroundAnimation,
  elapsedTicks: Tick,
  durationTicks: Tick,
): Required<BackgroundPose> | undefined {
  const duration = Math.max(0, durationTicks)
  // These start values change nothing: 1 for the factors, 0 for the sums.
  const combined = { opacity: 1, scaleX: 1, scaleY: 1, x: 0, y: 0, rotation: 0 }
  let acts = false
  for (const { motion, windows } of phasesWithin(animation, duration)) {
    const time = { elapsedTicks, durationTicks: duration, contentTicks: elapsedTicks }
    const result = evaluateTextAnimator(motion, time, WHOLE, windows, 'tween')
    // In "tween" mode the movement is in the pose itself, so its weight isn't read below.
    if (!result) continue
    const { opacity = 1, scaleX = 1, scaleY = 1, x = 0, y = 0, rotation = 0 } = result.pose
    acts = true
    // Two phases at opacity 0.5 give 0.25, while shifts of 10 and -4 add up to 6.
    combined.opacity *= opacity
    combined.scaleX *= scaleX
    combined.scaleY *= scaleY
    combined.x += x
    combined.y += y
    combined.rotation += rotation
  }
  return acts ? combined : undefined
}

type WindowedMotion = { motion: PhaseMotion; windows: AnimationWindows }

/** The phases that have any length, shortened to the duration where they exceed it. */
function phasesWithin(animation: BackgroundAnimation, duration: Tick): WindowedMotion[] {
  const phases: WindowedMotion[] = []
  const { loop, in: entry, out: exit } = animation
  // Lengths of zero are left out here and below, which also keeps the step factors from dividing
  // by zero.
  if (loop && loop.periodTicks > 0 && duration > 0) {
    const periodTicks = Math.min(loop.periodTicks, duration)
    // Steps shrink with their phase. A period of 200 in a duration of 100 moves a step from 80 to
    // 40.
    const steps = fitSteps(loop.steps, periodTicks / loop.periodTicks)
    phases.push({
      motion: { ...loop, phase: 'loop', periodTicks, steps },
      windows: { inEnd: 0, outStart: Infinity, scale: 1 },
    })
  }
  if (entry && entry.durationTicks > 0 && duration > 0) {
    const durationTicks = Math.min(entry.durationTicks, duration)
    const steps = fitSteps(entry.steps, durationTicks / entry.durationTicks)
    // The window has to include the delay, or the entry would be cut off before its end.
    const inEnd = (entry.delayTicks ?? 0) + durationTicks
    phases.push({
      motion: { ...entry, phase: 'in', durationTicks, steps },
      windows: { inEnd, outStart: Infinity, scale: 1 },
    })
  }
  if (exit && exit.durationTicks > 0 && duration > 0) {
    const durationTicks = Math.min(exit.durationTicks, duration)
    const steps = fitSteps(exit.steps, durationTicks / exit.durationTicks)
    // The delay holds the end pose before the text goes, so it moves the phase forward.
    const outStart = duration - durationTicks - (exit.delayTicks ?? 0)
    // The delay is already in outStart, so the motion doesn't carry it. A duration of 100 with an
    // exit of 30 and a delay of 10 starts at 60.
    phases.push({
      motion: { phase: 'out', durationTicks, steps },
      windows: { inEnd: 0, outStart, scale: 1 },
    })
  }
  return phases
}

function fitSteps(steps: readonly AnimationStep[], factor: number): AnimationStep[] {
  return steps.map((step) => ({ ...step, atTicks: step.atTicks * factor }))
}
