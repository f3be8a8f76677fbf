/*
 * Draws a range of project frames and passes their pixels to a consumer, without encoding them.
 * Requests that cannot be met come back as an error or a cancellation before a drawer is made.
 * After that, frames are drawn, read into one shared array and consumed strictly in turn. The
 * drawer is disposed of however the loop ends.
 */
import type { VideoDecoding } from '@kavrix/engine'
import {
  pictureByteLength,
  type PictureFormat,
  presentTexture,
  readFramePixels,
} from '@kavrix/engine/compositor'
import type { CompositionSnapshot } from '@kavrix/engine/planning'

import { frameTimingOf } from '../encoding/index.ts'
import {
  checkExportRange,
  ExportFormatError,
  type ExportRange,
  exportRangeOf,
} from './export-range.ts'
import { createExportFrameDrawer, runStep, type StepOutcome } from './frame-drawer.ts'
import { createLastingFrameDrawer } from './lasting-frame-drawer.ts'

export type RawFrame = {
  frameNumber: number
  /** In microseconds, from the first frame of the export. */
  timestamp: number
  duration: number
  width: number
  height: number
  format: PictureFormat
  /** The same array for every frame: whoever keeps a frame copies it. */
  bytes: Uint8Array<ArrayBuffer>
}

type RawFrameExportOptions = Partial<ExportRange> & {
  signal?: AbortSignal
  format: PictureFormat
  decoding?: VideoDecoding
  onFrame: (frame: RawFrame, options: { signal?: AbortSignal }) => unknown
}

export type RawFrameExportResult = StepOutcome & { frameCount: number; elapsedMs: number }

/** Hands the frames of a project to a consumer, one after the other. */
export async function exportProjectFrames(
  snapshot: CompositionSnapshot,
  options: RawFrameExportOptions,
): Promise<RawFrameExportResult> {
  const { signal, format, onFrame } = options
  const { width, height } = snapshot.project.display
  const nothing = { frameCount: 0, elapsedMs: 0 }
  if (signal?.aborted) return { ...nothing, cancelled: true }
  const range = exportRangeOf(snapshot, options)
  const refusal = checkExportRange(snapshot, range)
  if (refusal) return { ...nothing, error: refusal.error }
  // NV12 stores one colour sample for two by two pixels, so a size of 161 by 90 is refused while
  // 160 by 90 passes.
  if (format === 'nv12' && (width % 2 !== 0 || height % 2 !== 0)) {
    return { ...nothing, error: new ExportFormatError(format, width, height) }
  }

  const startedAt = performance.now()
  const after = (frameCount: number) => ({ frameCount, elapsedMs: performance.now() - startedAt })
  // Allocated once, and overwritten as soon as the next frame is read.
  const bytes = new Uint8Array(pictureByteLength(format, width, height))
  const drawer = createLastingFrameDrawer(() =>
    createExportFrameDrawer(snapshot, range, options.decoding),
  )
  try {
    for (let index = 0; index < range.frameCount; index += 1) {
      const frameNumber = range.startFrame + index
      const timing = frameTimingOf(index, range.frameRate)
      const { error: cause, cancelled } = await drawer.draw(
        frameNumber,
        signal,
        (runtime, drawn) => {
          // `readFramePixels` is not given the drawn texture, so the picture has to be presented
          // before it is read.
          presentTexture(runtime, drawn, { flipY: true })
          readFramePixels(runtime, format, width, height, bytes)
          const frame = { frameNumber, ...timing, width, height, format, bytes }
          const failure = `Frame consumer failed for export frame ${frameNumber}`
          // Wrapped in a step so that a throwing consumer ends the export with an error that names
          // the frame, and the caller gets a result instead of an exception.
          return runStep(() => onFrame(frame, { signal }), signal, failure)
        },
      )
      const error = cause && new Error(`Frame export failed: ${cause.message}`, { cause })
      // `index` equals the number of frames consumed before this one. If the third frame fails,
      // index 2 gives a frame count of 2.
      if (error || cancelled) return { ...after(index), error, cancelled }
    }
    return after(range.frameCount)
  } finally {
    drawer.dispose()
  }
}
