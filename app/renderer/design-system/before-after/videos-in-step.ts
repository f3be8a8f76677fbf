/** What keeping two videos in step needs of a video element. */
export type SteppedVideo = Pick<
  HTMLVideoElement,
  'paused' | 'seeking' | 'readyState' | 'duration' | 'currentTime' | 'playbackRate'
> & { play: () => Promise<void>; pause: () => void }

const HAVE_FUTURE_DATA = 3
const HARD_SEEK_SECONDS = 1
const SOFT_CORRECTION_SECONDS = 0.08
const SLOWER = 0.94
const FASTER = 1.06

/** Brings the after video to where the before video is, plus the offset in seconds. */
export function keepInStep(before: SteppedVideo, after: SteppedVideo, offset: number): void {
  if (before.paused && !after.paused) after.pause()
  if (!before.paused && after.paused) after.play().catch(() => {})
  if (after.seeking || after.readyState < HAVE_FUTURE_DATA) return

  const target = before.currentTime + offset
  if (Number.isFinite(after.duration) && target >= after.duration) {
    before.currentTime = 0
    after.currentTime = Math.max(offset, 0)
    return
  }

  const drift = after.currentTime - target
  if (Math.abs(drift) > HARD_SEEK_SECONDS) {
    after.playbackRate = 1
    after.currentTime = Math.max(target, 0)
  } else if (Math.abs(drift) > SOFT_CORRECTION_SECONDS) {
    after.playbackRate = drift > 0 ? SLOWER : FASTER
  } else {
    after.playbackRate = 1
  }
}
