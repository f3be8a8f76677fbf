/*
 * Reports one analytics event when a creation starts, after probing the local files, and leaves
 * out of the payload whatever could not be found out.
 */
import { type Icp, orientationOf, trackEvent } from '../../../foundation/analytics/index.ts'
import { probeLocalFileFacts } from '../../uploads/index.ts'

type Creation = {
  files: readonly File[]
  mediaCount: number
  product?: 'repurpose' | 'autoedit'
  icp?: Icp
}

export async function trackCreationStarted({
  files,
  mediaCount,
  product,
  icp,
}: Creation): Promise<void> {
  const facts = await Promise.all(files.map(probeLocalFileFacts))
  // A file without a duration adds nothing here, and the total is sent only if there are as many
  // durations as media: two files and one imported video give at most 2 of 3, so no total.
  const durations = facts.flatMap(({ durationMs }) => durationMs ?? [])
  const { width, height } = facts[0] ?? {}
  trackEvent({
    eventName: 'creation_started',
    payload: {
      media_count: mediaCount,
      ...(product && { product }),
      ...(icp && { icp }),
      ...(width &&
        height && {
          source_orientation: orientationOf(width, height),
          source_resolution: `${width}x${height}`,
        }),
      ...(mediaCount > 0 &&
        durations.length === mediaCount && {
          source_duration_ms: durations.reduce((sum, ms) => sum + ms),
        }),
    },
  })
}
