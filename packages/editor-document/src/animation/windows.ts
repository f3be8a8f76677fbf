import type { Tick } from '../time.ts'
import type { AnimationStep } from './pose.ts'
import type { TimedTextAnimation } from './text-animation.ts'
import type { RangeSelector, TextSplit } from './text-split.ts'

type Motion =
  | { phase: 'in' | 'out'; durationTicks: Tick; delayTicks?: Tick; steps: readonly AnimationStep[] }
  | {
      phase: 'loop'
      periodTicks: Tick
      delayTicks?: Tick
      mirror: boolean
      steps: readonly AnimationStep[]
    }

/** What clips, texts and captions animate with: a phase, and for texts how it is spread. */
export type PhaseMotion = Motion & {
  split?: TextSplit
  disabled?: true
  selectorAnimation?: TimedTextAnimation['selectorAnimation']
}

export type SplitByElement = Extract<TextSplit, { selector: RangeSelector }>

export type AnimationWindows = {
  /** When the in phases end, counted from the start of the item. */
  inEnd: Tick
  /** When the out phases begin. */
  outStart: Tick
  /** Below 1 where an item is too short for both. */
  scale: number
}

/** `durationTicks` is unbounded for captions that run on. */
export type AnimationTime = {
  elapsedTicks: Tick
  durationTicks: Tick
  /** For the tracks of selectors. */
  contentTicks: number
}

/** The place of a line, word or character among those of its text. */
export type AnimationElement = {
  index: number
  total: number
  /** From the start of the line, for loops that travel along it. */
  distanceEm?: number
}

export const WHOLE: AnimationElement = { index: 0, total: 1 }

type Windowed = { phase: string; disabled?: true; delayTicks?: Tick; durationTicks?: Tick }

export function animationWindows(
  animations: readonly Windowed[],
  durationTicks: Tick,
): AnimationWindows {
  const longest = (phase: 'in' | 'out') =>
    animations
      .filter((animation) => animation.phase === phase && !animation.disabled)
      .reduce(
        (longest, { delayTicks = 0, durationTicks = 0 }) =>
          Math.max(longest, delayTicks + durationTicks),
        0,
      )
  const inTicks = longest('in')
  const outTicks = longest('out')
  const wanted = inTicks + outTicks
  const scale = wanted > durationTicks ? durationTicks / wanted : 1
  return { inEnd: inTicks * scale, outStart: durationTicks - outTicks * scale, scale }
}

/** Whether a phase acts at a time; a loop acts between the in and the out phases. */
export function isInsideWindow(
  { phase }: PhaseMotion,
  elapsedTicks: Tick,
  { inEnd, outStart }: AnimationWindows,
): boolean {
  if (phase === 'in') return elapsedTicks <= inEnd
  if (phase === 'out') return elapsedTicks >= outStart
  return elapsedTicks >= inEnd && elapsedTicks < outStart
}

/** The progress from 0 to 1 of an in or out phase, before elements are spread over it. */
export function transitProgress(
  { phase, durationTicks, delayTicks = 0 }: Extract<Motion, { durationTicks: Tick }>,
  elapsedTicks: Tick,
  { outStart, scale }: AnimationWindows,
): number {
  const length = durationTicks * scale
  if (length <= 0) return 1
  const start = (phase === 'out' ? outStart : 0) + delayTicks * scale
  return clampFraction((elapsedTicks - start) / length)
}

export function clampFraction(value: number): number {
  return Math.min(1, Math.max(0, value))
}
