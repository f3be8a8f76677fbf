/*
 * Cuts a recording to a time range with mediabunny, entirely in memory, and writes it in the
 * matching container.
 */
import {
  BlobSource,
  BufferTarget,
  Conversion,
  Input,
  MP4,
  Mp4OutputFormat,
  Output,
  WEBM,
  WebMOutputFormat,
} from 'mediabunny'

import { recordingExtensionOf } from '../../features/capture/index.ts'
import type { RewindTrim } from '../record-overlay/index.ts'

/** The kept stretch of a recording, under the same name. Fails rather than drop picture or sound. */
export async function cutSegment(
  file: File,
  { trimStart, duration }: Omit<RewindTrim, 'thumbnailUrl'>,
): Promise<File> {
  const input = new Input({ source: new BlobSource(file), formats: [WEBM, MP4] })
  try {
    const isMp4 = recordingExtensionOf(file.type) === 'mp4'
    const output = new Output({
      format: isMp4 ? new Mp4OutputFormat() : new WebMOutputFormat(),
      target: new BufferTarget(),
    })
    // The range takes an end, not a length: a start of 0.5 with a duration of 1 ends at 1.5
    // seconds.
    const trim = { start: trimStart, end: trimStart + duration }
    const conversion = await Conversion.init({ input, output, trim, showWarnings: false })
    // Has to be read before execute, since the conversion would otherwise carry on without the
    // discarded track.
    const [lost] = conversion.discardedTracks
    if (lost) throw new Error(`The ${lost.track.type} track cannot be cut: ${lost.reason}`)
    await conversion.execute()
    // The target has its buffer only once execute has finished.
    return new File([output.target.buffer!], file.name, { type: output.format.mimeType })
  } finally {
    // Runs on failure too, so the input is released either way.
    input.dispose()
  }
}
