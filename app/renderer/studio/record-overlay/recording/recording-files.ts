/*
 * Turns a finished segment into a named file and hands it to the owner with its trim and media
 * source. The types here are also the contract the owner fills in.
 */
import { recordingExtensionOf } from '../../../features/capture/index.ts'
import { bytesToMegabytes } from '../../../features/uploads/index.ts'
import type { TrackedEvent } from '../../../foundation/analytics/index.ts'
import type { Orientation } from '../geometry/index.ts'
import type { CaptureDevices, PendingSegment, RecordMode } from '../recorder/index.ts'
import type { RenderTrimModal, RewindTrim } from './use-rewind.ts'

const MEDIA_SOURCES = {
  camera: 'webcam',
  screen: 'screen',
  screen_cam: 'webcam_and_screen',
} as const

export type RecordingMediaSource = (typeof MEDIA_SOURCES)[RecordMode]

export type RecordingHandlers = {
  /** Called after the last file. */
  onClose: () => void
  onRecordingFile: (file: File, trim: RewindTrim | undefined, source: RecordingMediaSource) => void
  prompterText: string
  onPrompterTextChange: (text: string) => void
  /** Without it there is no rewind. */
  renderTrimModal?: RenderTrimModal
  onTrack?: (event: TrackedEvent) => void
  /** In place of the computer's own. */
  devices?: CaptureDevices
}

/**
 * Tracks the event first and then hands on the file, both synchronously. The trim only travels
 * beside the file, whose bytes are the whole segment. The recording time is in seconds and is sent
 * as milliseconds, so 12 becomes 12000.
 */
export function handOnSegment(
  { blob, mimeType }: PendingSegment,
  { recordingTime, trim }: { recordingTime: number; trim: RewindTrim | undefined },
  to: RecordingHandlers & { mode: RecordMode; orientation: Orientation },
): void {
  // The time in milliseconds keeps names apart, and the extension follows the segment's MIME type.
  const name = `recording-${Date.now()}.${recordingExtensionOf(mimeType)}`
  const file = new File([blob], name, { type: mimeType })
  const source = MEDIA_SOURCES[to.mode]
  to.onTrack?.({
    eventName: 'media_added',
    payload: {
      media_source: source,
      source_duration_ms: recordingTime * 1000,
      file_size_in_mb: bytesToMegabytes(file.size),
      source_orientation: to.orientation === 'portrait' ? 'vertical' : 'horizontal',
    },
  })
  to.onRecordingFile(file, trim, source)
}
