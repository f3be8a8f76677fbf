/**
 * Converts between the time of a clip and that of its source, and times the flash after a teaser.
 */
const FLASH_RISE_SECS = 0.08
const FLASH_FALL_SECS = 0.3

type TrackClip = { startTime: number; duration: number; trimStart?: number }

export function sourceTimeOfClipTime(clips: readonly TrackClip[], time: number): number | null {
  // The end is exclusive, so where two clips meet the later one counts. A clip starting at 10 with
  // a trim of 4 maps 12 to 6.
  const clip = clips.find(
    ({ startTime, duration }) => startTime <= time && time < startTime + duration,
  )
  return clip ? (clip.trimStart ?? 0) + time - clip.startTime : null
}

export function clipTimeOfSourceTime(clips: readonly TrackClip[], time: number): number | null {
  // If several clips show the same stretch of the source, the first in the list wins.
  const clip = clips.find(
    ({ trimStart = 0, duration }) => trimStart <= time && time < trimStart + duration,
  )
  return clip ? clip.startTime + time - (clip.trimStart ?? 0) : null
}

/** How white the frame is around the end of a teaser that leaves with a flash. */
export function teaserFlashAlpha(
  teaser: { startTime: number; endTime: number; transition: 'flash' | 'cut' } | null,
  time: number,
): number {
  if (teaser?.transition !== 'flash') return 0
  const sinceEnd = time - (teaser.endTime - teaser.startTime)
  // Half white 0.04 s before the teaser's end, fully white at the end, half again 0.15 s after;
  // the lower bound holds it at 0 elsewhere.
  return Math.max(0, sinceEnd < 0 ? 1 + sinceEnd / FLASH_RISE_SECS : 1 - sinceEnd / FLASH_FALL_SECS)
}
