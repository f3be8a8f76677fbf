import type { Composition } from '../items/index.ts'
import { frameDurationTicks, type Tick } from '../time.ts'

const OFF_GRID = 'Edit must be on the project frame grid'

/** Refuses a time that a caller chose between two frames. */
export function expectOnFrameGrid(project: Composition, ticks: Tick): void {
  expectWholeFrames(project, ticks)
  if (ticks < 0) throw new Error(OFF_GRID)
}

/** The same for a time that may lie before the start of the project. */
export function expectWholeFrames({ timeline }: Composition, ticks: Tick): void {
  if (!Number.isSafeInteger(ticks) || ticks % frameDurationTicks(timeline.fps) !== 0) {
    throw new Error(OFF_GRID)
  }
}

export function nearestFrame({ timeline }: Composition, ticks: number): Tick {
  const frameTicks = frameDurationTicks(timeline.fps)
  return Math.round(ticks / frameTicks) * frameTicks
}

/** The last frame that begins at or before a time; of a length, the whole frames in it. */
export function frameUntil({ timeline }: Composition, ticks: number): Tick {
  const frameTicks = frameDurationTicks(timeline.fps)
  return Math.floor(ticks / frameTicks) * frameTicks
}

/** The first frame that begins at or after a time. */
export function frameFrom({ timeline }: Composition, ticks: number): Tick {
  const frameTicks = frameDurationTicks(timeline.fps)
  return Math.ceil(ticks / frameTicks) * frameTicks
}
