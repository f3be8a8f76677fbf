/*
 * Rounds times to whole frames, given back in seconds or in ticks.
 */
import { frameDurationTicks, type Tick, TICKS_PER_SECOND } from '@kavrix/editor-document'

export function frameRateOr30(frameRate: number): number {
  return Number.isFinite(frameRate) && frameRate > 0 ? frameRate : 30
}

export function snapToFrame(seconds: number, frameRate: number): number {
  if (!Number.isFinite(seconds)) return 0
  const rate = frameRateOr30(frameRate)
  // A small negative time rounds to -0, which `|| 0` turns into plain 0.
  return Math.round(seconds * rate) / rate || 0
}

export function nearestFrameTicks(seconds: number, frameRate: number): Tick {
  const frameTicks = frameDurationTicks(frameRate)
  return Math.max(0, Math.round((seconds * TICKS_PER_SECOND) / frameTicks)) * frameTicks
}
