/*
 * Turns an animation, a time and an element of text into a pose and the strength with which it
 * applies. evaluateTextAnimator checks that the phase acts, lets the selectors give the element
 * its place and weight, and turns the time into a position in ticks: wrapped for a loop, staggered
 * for an entry or exit. poseAt then reads the steps at that position. animationProgressKey repeats
 * the parts that depend on time, so a new dependence on time belongs in both. Between calls only
 * the shuffled orders are kept.
 */
import { applyEasing, type KeyframeTrack, interpolateKeyframes } from '../keyframes/index.ts'
import { TICKS_PER_SECOND, type Tick } from '../time.ts'
import { blendPoses } from './blend-poses.ts'
import type { AnimationStep, Pose } from './pose.ts'
import { rangeSelectorAmount, seededShuffle, wigglySelectorAmount } from './selector-amounts.ts'
import type { RangeSelector, TextStagger } from './text-split.ts'
import {
  type AnimationElement,
  type AnimationTime,
  type AnimationWindows,
  animationWindows,
  clampFraction,
  isInsideWindow,
  type PhaseMotion,
  type SplitByElement,
  transitProgress,
  WHOLE,
} from './windows.ts'

export type AnimationResult = {
  pose: Pose
  /** How strongly the pose applies: 0 to 1, or down to -1 where a noise may turn it round. */
  weight: number
}

/** "tween" always moves between steps; "weighted" fades a single step in or out instead. */
export type AnimationMode = 'weighted' | 'tween'

/** What an animation does to an element at a time; nothing when it does not act on it. */
export function evaluateTextAnimator(
  animation: PhaseMotion,
  time: AnimationTime,
  element: AnimationElement = WHOLE,
  windows: AnimationWindows = animationWindows([animation], time.durationTicks),
  mode: AnimationMode = 'weighted',
): AnimationResult | undefined {
  if (animation.disabled || element.total === 0) return undefined
  if (!isInsideWindow(animation, time.elapsedTicks, windows)) return undefined

  const split = animation.split?.by === 'whole' ? undefined : animation.split
  // A loop counts from the end of the entry, the other phases from the start of the text.
  const phaseTicks = time.elapsedTicks - (animation.phase === 'loop' ? windows.inEnd : 0)
  const selected = split && selectElement(animation, split, time, element)
  // A split by "whole" moves everything as one element. Without any split, the caller's element
  // keeps its own place.
  const placed = selected?.element ?? (animation.split ? WHOLE : element)
  const weight = selected ? weightOf(split, selected, phaseTicks / TICKS_PER_SECOND) : 1
  if (weight === 0) return undefined

  // Both branches give ticks along the steps. A loop that still waits for its delay gives
  // undefined, and the animation doesn't act.
  const position =
    animation.phase === 'loop'
      ? loopPosition(animation, split?.stagger, phaseTicks, placed)
      : staggeredProgress(
          transitProgress(animation, time.elapsedTicks, windows),
          split?.stagger,
          placed,
        ) * animation.durationTicks
  return position === undefined ? undefined : poseAt(animation, position, weight, mode)
}

type Selected = { selector: RangeSelector; element: AnimationElement }

/** The main selector as its tracks move it, and the element's place in its order. */
function selectElement(
  { selectorAnimation = {} }: PhaseMotion,
  { selector }: SplitByElement,
  { contentTicks }: AnimationTime,
  element: AnimationElement,
): Selected {
  // The tracks run on the time of the content, not on that of the phase.
  const moved = (track: KeyframeTrack | undefined, value: number) =>
    track ? interpolateKeyframes(track, contentTicks) : value
  // In a random order the element takes its shuffled place, which both the selectors and the
  // stagger then use. With the order [2, 0, 1], element 0 acts as number 2.
  const { order } = selector
  return {
    selector: {
      ...selector,
      start: moved(selectorAnimation.start, selector.start),
      end: moved(selectorAnimation.end, selector.end),
      offset: moved(selectorAnimation.offset, selector.offset),
    },
    element:
      order === 'forward'
        ? element
        : { ...element, index: shuffledOrder(order.random, element.total)[element.index] ?? 0 },
  }
}

/**
 * Keyed by the settings object itself, so an entry can go when its settings do. A changed seed
 * needs a new object, because only the total is compared.
 */
const shuffles = new WeakMap<object, number[]>()

/** Every element of a text asks for the same order in every frame. */
function shuffledOrder(random: { seed: number }, total: number): number[] {
  const known = shuffles.get(random)
  if (known?.length === total) return known
  const order = seededShuffle(total, random.seed)
  shuffles.set(random, order)
  return order
}

function weightOf(
  { extraSelectors = [] }: SplitByElement,
  { selector, element: { index, total } }: Selected,
  seconds: number,
): number {
  // The main selector gives the first weight, and the extra ones change it in their listed order.
  // Limits apply only at the end: 0.8 plus 0.5 minus 0.4 gives 0.9, whereas a limit after each
  // step would give 0.6.
  let weight = rangeSelectorAmount(selector, index, total, false)
  for (const extra of extraSelectors) {
    const amount =
      extra.kind === 'wiggly'
        ? wigglySelectorAmount(extra, seconds, index)
        : rangeSelectorAmount(extra, index, total, true)
    weight = combine(extra.mode, weight, amount)
  }
  const mayTurnRound = extraSelectors.some(
    (extra) => extra.kind === 'wiggly' && extra.minAmount < 0,
  )
  // Below zero is allowed only when a wiggly selector has a negative minimum. A "subtract" alone
  // stops at 0.
  return Math.min(1, Math.max(mayTurnRound ? -1 : 0, weight))
}

function combine(mode: RangeSelector['mode'], weight: number, amount: number): number {
  switch (mode) {
    case 'add':
      return weight + amount
    case 'subtract':
      return weight - amount
    case 'intersect':
      return weight * amount
    case 'min':
      return Math.min(weight, amount)
    case 'max':
      return Math.max(weight, amount)
    case 'difference':
      return Math.abs(weight - amount)
  }
}

/** The place of an element in its text from 0 to 1. */
function shareOf({ index, total }: AnimationElement): number {
  // The third of five elements is at 0.5. A single element is at 0, which avoids a division by
  // zero.
  return total > 1 ? index / (total - 1) : 0
}

function loopPosition(
  { periodTicks, delayTicks = 0, mirror }: Extract<PhaseMotion, { phase: 'loop' }>,
  stagger: TextStagger | undefined,
  phaseTicks: Tick,
  element: AnimationElement,
): number | undefined {
  if (phaseTicks < delayTicks) return undefined
  const { periods, per } = stagger?.loopOffset ?? { periods: 0, per: 'index' }
  const offset = (per === 'em' ? (element.distanceEm ?? 0) : shareOf(element)) * periods
  // With a period of 100, a delay of 20 and an offset of 0.25, tick 170 gives 1.75 periods, so the
  // cycle is 0.75 and the position 75.
  const cycle = fractionOf((phaseTicks - delayTicks) / Math.max(1, periodTicks) + offset)
  if (!mirror) return cycle * periodTicks
  // A mirrored loop glides from 0 to half the period and back within one period, so steps beyond
  // the half aren't reached. At a cycle of 0.25 it is at a quarter of the period.
  return (((1 - Math.cos(2 * Math.PI * cycle)) / 2) * periodTicks) / 2
}

function fractionOf(value: number): number {
  // Rounding down keeps negative values in range as well: -0.25 becomes 0.75, where a remainder
  // would stay negative.
  return value - Math.floor(value)
}

const ALMOST_NOTHING = 1e-6

function staggeredProgress(
  progress: number,
  stagger: TextStagger | undefined,
  element: AnimationElement,
): number {
  if (!stagger) return progress
  const { amount, easing, reverse } = stagger
  // A single element isn't reversed, or it would wait like the last of many.
  const share = reverse && element.total > 1 ? 1 - shareOf(element) : shareOf(element)
  const delay = clampFraction(applyEasing(easing, share))
  // The amount is the part of the phase spent on delays, and each element moves during the rest.
  // With 0.6, an element whose delay is 0.5 starts at 0.3 and ends at 0.7, so a progress of 0.5
  // puts it halfway.
  if (1 - amount > ALMOST_NOTHING) {
    return clampFraction((progress - amount * delay) / (1 - amount))
  }
  // Nothing is left of the phase to move in, so each element jumps to its end.
  const jumpsAt = (amount * delay * 100) / 101 + (delay > 0 ? ALMOST_NOTHING : 0)
  // With an amount of 1, a delay of 0 jumps at once and a delay of 1 at about 0.99, so the last
  // element arrives before the phase ends.
  return progress >= jumpsAt ? 1 : 0
}

function poseAt(
  animation: PhaseMotion,
  position: number,
  weight: number,
  mode: AnimationMode,
): AnimationResult {
  const isIn = animation.phase === 'in'
  const window = animation.phase === 'loop' ? animation.periodTicks : animation.durationTicks
  const [only, second] = animation.steps
  // A single step keeps its pose and changes its weight. An entry starts at full weight and loses
  // it: a linear step at 0 in a window of 100 weighs 0.75 at position 25. Other phases gain weight
  // until they reach the step.
  if (mode === 'weighted' && only && !second) {
    const progress = isIn
      ? clampFraction((position - only.atTicks) / Math.max(1, window - only.atTicks))
      : clampFraction(position / Math.max(1, only.atTicks))
    // A phase without length counts as finished.
    const eased = applyEasing(only.easing, window === 0 ? 1 : progress)
    return { pose: only.pose, weight: weight * (isIn ? 1 - eased : eased) }
  }

  // The empty pose stands for the element at rest: an entry ends there, the other phases begin
  // there. Its own easing is never read, since an entry eases by the step it leaves and the others
  // by the step they reach.
  const rest: AnimationStep = { atTicks: isIn ? window : 0, pose: {}, easing: 'linear' }
  const steps = isIn ? [...animation.steps, rest] : [rest, ...animation.steps]
  // The search expects steps in the order of their ticks. Past the last one it finds nothing, and
  // the last pose stays. The step found is later than the position and the one before it is not,
  // so the division below can't be by zero.
  const nextIndex = steps.findIndex((step) => step.atTicks > position)
  const next = steps[nextIndex]
  const previous = steps[nextIndex - 1]
  if (!next) return { pose: steps.at(-1)!.pose, weight }
  if (!previous) return { pose: next.pose, weight }
  const progress = applyEasing(
    isIn ? previous.easing : next.easing,
    (position - previous.atTicks) / (next.atTicks - previous.atTicks),
  )
  return { pose: blendPoses(previous.pose, next.pose, progress), weight }
}

/**
 * What the look of an animation depends on at a time: the same list means the same picture, so drawn
 * text can be kept under it.
 */
export function animationProgressKey(
  animation: PhaseMotion,
  { elapsedTicks, contentTicks }: AnimationTime,
  windows: AnimationWindows,
): (string | number)[] | undefined {
  if (animation.disabled) return undefined
  const phaseTicks = elapsedTicks - (animation.phase === 'loop' ? windows.inEnd : 0)
  const progress = progressOf(animation, elapsedTicks, phaseTicks, windows)
  const key: (string | number)[] = [progress]
  const { split, selectorAnimation = {} } = animation
  const extraSelectors = split && split.by !== 'whole' ? (split.extraSelectors ?? []) : []
  // Noise goes on changing with the time even where the progress is equal, so the time joins the
  // key. At rest it has no effect.
  if (progress !== 'rest' && extraSelectors.some(({ kind }) => kind === 'wiggly')) {
    key.push(phaseTicks / TICKS_PER_SECOND)
  }
  const { start, end, offset } = selectorAnimation
  for (const track of [start, end, offset]) {
    if (track) key.push(interpolateKeyframes(track, contentTicks))
  }
  return key
}

function progressOf(
  animation: PhaseMotion,
  elapsedTicks: Tick,
  phaseTicks: Tick,
  windows: AnimationWindows,
): 'rest' | number {
  if (!isInsideWindow(animation, elapsedTicks, windows)) return 'rest'
  if (animation.phase !== 'loop') return transitProgress(animation, elapsedTicks, windows)
  const { delayTicks = 0, periodTicks } = animation
  // Waiting for the delay looks the same as being outside the window, so both share one key.
  if (phaseTicks < delayTicks) return 'rest'
  // Offsets and mirroring are missing here because they are fixed settings: the shared cycle
  // already determines where each element is.
  return fractionOf((phaseTicks - delayTicks) / Math.max(1, periodTicks))
}
