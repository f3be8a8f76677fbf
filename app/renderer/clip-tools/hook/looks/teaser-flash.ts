import type { HookTeaser } from '../layers/index.ts'

const RISE_SECS = 0.08
const FALL_SECS = 0.3

/** How white the clip's picture is at a second of the clip, which a flash teaser opens. */
export function teaserFlashAlpha(teaser: HookTeaser | null, time: number): number {
  if (teaser?.transition !== 'flash') return 0
  const secsAfterTeaser = time - (teaser.endTime - teaser.startTime)
  const alpha =
    secsAfterTeaser < 0 ? 1 + secsAfterTeaser / RISE_SECS : 1 - secsAfterTeaser / FALL_SECS
  return Math.max(0, alpha)
}
