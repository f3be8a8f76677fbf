/**
 * Remembers how long a recorder ran for a blob and prefers that to a probed duration that strays
 * too far from it. Entries hang on the blob object itself, so another object with the same bytes
 * has none.
 */
const LEAST_TOLERANCE_SECONDS = 2
const TOLERANCE_SHARE = 0.1

const recordedDurations = new WeakMap<Blob, number>()

export function registerRecordedDuration(recording: Blob, durationMs: number): void {
  recordedDurations.set(recording, durationMs)
}

function recordedDurationOf(recording: Blob): number | undefined {
  return recordedDurations.get(recording)
}

/** A recording's container may state any duration; the recorder's own clock is the check. */
export function correctProbedDuration(file: Blob, probedSecs: number | null): number | null {
  const recordedMs = recordedDurationOf(file)
  if (recordedMs === undefined) return probedSecs
  const recordedSecs = recordedMs / 1000
  // A 5 s recording may be off by 2 s, a 60 s one by 6 s.
  const tolerance = Math.max(LEAST_TOLERANCE_SECONDS, recordedSecs * TOLERANCE_SHARE)
  if (probedSecs !== null && Math.abs(probedSecs - recordedSecs) <= tolerance) return probedSecs
  console.error("Recorded video reports an implausible duration; using the recorder's clock", {
    probedSecs,
    recordedSecs,
  })
  return recordedSecs
}
