/*
 * Finds out the dimensions and duration of local files and reports each added file to analytics
 * once they are known. The probes are shared through a map, so tracking a file and asking for its
 * facts elsewhere costs one probe.
 */
import { sourceVideoTrackingProps, trackEvent } from '../../../foundation/analytics/index.ts'
import { probeVideoMetadata } from './video-probe.ts'

export type LocalFileFacts = {
  width: number | null
  height: number | null
  durationMs: number | null
}

/**
 * Keeps promises, so that whoever asks during a probe joins it. The weak keys do not hold files in
 * memory.
 */
const knownFacts = new WeakMap<File, Promise<LocalFileFacts>>()

export function bytesToMegabytes(bytes: number): number {
  // Rounded to two decimals: 1,572,864 bytes give 1.5.
  return Math.round((bytes / 1_048_576) * 100) / 100
}

/** Everybody who asks about one file object shares one probe. */
export function probeLocalFileFacts(file: File): Promise<LocalFileFacts> {
  const facts =
    knownFacts.get(file) ??
    probeVideoMetadata(file).then(({ width, height, durationSecs }) => ({
      width,
      height,
      durationMs: durationSecs === null ? null : Math.round(durationSecs * 1000),
    }))
  knownFacts.set(file, facts)
  return facts
}

export function trackLocalMediaAdded(files: readonly File[]): void {
  for (const file of files) {
    // Not awaited: the events go out as the probes end, whatever the order of the files.
    void probeLocalFileFacts(file).then((facts) =>
      trackEvent({
        eventName: 'media_added',
        payload: {
          media_source: 'local',
          file_size_in_mb: bytesToMegabytes(file.size),
          ...sourceVideoTrackingProps(facts),
        },
      }),
    )
  }
}
