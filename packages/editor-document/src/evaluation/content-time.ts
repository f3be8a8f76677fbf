import type { WrapMode } from '../items/index.ts'
import { frameDurationTicks, type Tick } from '../time.ts'

type Played = { contentInTicks: Tick; speed?: number }

/** The position inside a clip's own material; not a whole number at every speed. */
export function contentTicksAt({ contentInTicks, speed = 1 }: Played, elapsedTicks: Tick): number {
  return contentInTicks + elapsedTicks * speed
}

/** The source time that a clip shows for a content time, or nothing where it shows nothing. */
export function wrapContentTicks(
  contentTicks: number,
  sourceTicks: Tick,
  wrap: WrapMode,
): number | undefined {
  if (sourceTicks <= 0) return undefined
  switch (wrap) {
    case 'empty':
      return contentTicks < 0 || contentTicks >= sourceTicks ? undefined : contentTicks
    case 'clamp':
      return Math.min(sourceTicks, Math.max(0, contentTicks))
    case 'repeat':
      return remainder(contentTicks, sourceTicks)
    case 'ping_pong': {
      const position = remainder(contentTicks, 2 * sourceTicks)
      return position > sourceTicks ? 2 * sourceTicks - position : position
    }
  }
}

function remainder(value: number, divisor: number): number {
  return ((value % divisor) + divisor) % divisor
}

/**
 * Whether a clip shows whole frames: at its own speed its content must start on the grid, at any
 * other speed its place on the timeline.
 */
export function isOnFrameGrid(
  clip: Played & { durationTicks: Tick },
  startTicks: Tick,
  fps: number,
): boolean {
  const frameTicks = frameDurationTicks(fps)
  const boundary = (clip.speed ?? 1) === 1 ? clip.contentInTicks : startTicks
  return boundary % frameTicks === 0 && clip.durationTicks % frameTicks === 0
}
