/** How long the work of a run takes, before any of it is done. */
export const SECONDS_PER_RESULT = 6
const HEARING_SPEED = 12

export const listeningMsOf = (videos: { durationMs: number | null }[]): number =>
  videos.reduce((sum, { durationMs }) => sum + (durationMs ?? 0), 0) / HEARING_SPEED
