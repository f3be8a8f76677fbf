/**
 * For a live recording, which has no average rate: without it ffmpeg repeats each frame up to a
 * thousand frames a second.
 */
export const frameTimingArgs = (hasNoAverageRate: boolean | undefined): readonly string[] =>
  hasNoAverageRate ? ['-fps_mode', 'vfr'] : []
