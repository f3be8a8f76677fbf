import { bytesToMegabytes, probeLocalFileFacts } from '../../../features/uploads/index.ts'
import { sourceVideoTrackingProps, trackEvent } from '../../../foundation/analytics/index.ts'
import { type FinishedRecording, takesToFiles } from '../../capture/index.ts'

export function trackRecordingAdded(
  recording: FinishedRecording,
  source: 'webcam' | 'webcam_and_screen',
): void {
  takesToFiles(recording).forEach(async (file, index) => {
    const facts = await probeLocalFileFacts(file)
    const durationMs = recording.segments[index]?.durationMs ?? facts.durationMs
    trackEvent({
      eventName: 'media_added',
      payload: {
        media_source: source,
        file_size_in_mb: bytesToMegabytes(file.size),
        ...sourceVideoTrackingProps({ ...facts, durationMs }),
      },
    })
  })
}
