const MS_PER_CLIP = 100_000
const MOST_ADVISED = 5

/** As many clips as show the strongest of a video: whoever likes them asks for more. */
export const advisedCount = (filmMs: number | null): number =>
  Math.min(MOST_ADVISED, Math.max(1, Math.round((filmMs ?? Infinity) / MS_PER_CLIP)))
