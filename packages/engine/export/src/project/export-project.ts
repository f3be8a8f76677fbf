/*
 * Turns a project, or a range of it, into an MP4 by joining the frame drawer to the encoder.
 * `exportProject` refuses bad requests first, then lets `encodeMp4` ask for frames through the
 * function that `createRenderFrame` builds. That function draws a frame, reads it as NV12,
 * optionally shows it to an observer and hashes it, and wraps the pixels in a `VideoFrame`. The
 * hashes gather in an array shared with the result.
 */
import type { VideoDecoding } from '@kavrix/engine'
import {
  type Compositor,
  type CompositorTexture,
  pictureByteLength,
  presentTexture,
  readDrawnFrame,
  readFramePixels,
  WebGLContextLostError,
} from '@kavrix/engine/compositor'
import { type CompositionSnapshot, planAudio } from '@kavrix/engine/planning'

import {
  abortSink,
  CANCELLED_REASON,
  encodeMp4,
  type ExportProgress,
  type Mp4EncodeOutcome,
  type OutputSink,
  type RenderFrame,
} from '../encoding/index.ts'
import { checkExportRange, type ExportRange, exportRangeOf } from './export-range.ts'
import {
  createExportFrameDrawer,
  type ExportFrameDrawer,
  runStep,
  type StepOutcome,
} from './frame-drawer.ts'
import { createLastingFrameDrawer } from './lasting-frame-drawer.ts'

type Size = { width: number; height: number }

/** Top row first. */
type RenderedFrame = Size & { frameNumber: number; rgba: Uint8Array }

export type ProjectExportOptions = Partial<ExportRange> & {
  sink: OutputSink
  signal?: AbortSignal
  /** Without it the file has pictures only. */
  audio?: 'mix'
  decoding?: VideoDecoding
  onRenderedFrame?: (frame: RenderedFrame, options: { signal: AbortSignal }) => unknown
  collectRenderHashes?: boolean
  onProgress?: (progress: ExportProgress) => void
}

/** `renderHashes` holds the SHA-256 of every drawn frame, where they were asked for. */
export type ExportResult = Mp4EncodeOutcome & { renderHashes: string[] }

/**
 * What players assume of a file without reading its tags. A frame taken from the canvas would be
 * encoded in the full range, and look too dark in them.
 */
const VIDEO_COLOURS: VideoColorSpaceInit = {
  matrix: 'bt709',
  primaries: 'bt709',
  transfer: 'bt709',
  fullRange: false,
}

/** Of the canvas as WebGL holds it, bottom row first. */
async function hashCanvas({ gl, canvas: { width, height } }: Compositor): Promise<string> {
  const pixels = new Uint8Array(pictureByteLength('rgba', width, height))
  // Binding null selects the canvas itself, so the frame must have been presented there
  // beforehand.
  gl.bindFramebuffer(gl.FRAMEBUFFER, null)
  gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, pixels)
  // Reading from a lost context does not throw, and without this check the hash would be of pixels
  // that were not read from the frame.
  if (gl.isContextLost()) throw new WebGLContextLostError()
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', pixels))
  return digest.toHex()
}

function createRenderFrame(
  drawer: ExportFrameDrawer,
  { width, height }: Size,
  { onRenderedFrame, collectRenderHashes }: ProjectExportOptions,
  renderHashes: string[],
): RenderFrame {
  // Reused for all frames. That works because the `VideoFrame` constructor copies the bytes before
  // the next frame is drawn.
  const nv12 = new Uint8Array(pictureByteLength('nv12', width, height))

  const readFrame = async (
    runtime: Compositor,
    drawn: CompositorTexture,
    frameNumber: number,
    signal: AbortSignal,
  ): Promise<StepOutcome> => {
    await readDrawnFrame(runtime, drawn, nv12)
    // The encoder's pixels are read from the drawn texture above, so the canvas is needed just for
    // the observer and the hash.
    if (onRenderedFrame || collectRenderHashes) presentTexture(runtime, drawn, { flipY: true })
    if (onRenderedFrame) {
      // A fresh array for each observed frame, so an observer may keep it without later frames
      // overwriting it.
      const rgba = new Uint8Array(pictureByteLength('rgba', width, height))
      readFramePixels(runtime, 'rgba', width, height, rgba)
      const observe = () => onRenderedFrame({ frameNumber, rgba, width, height }, { signal })
      const seen = await runStep(observe, signal, `Observer failed for export frame ${frameNumber}`)
      // A failed or cancelled observer ends the frame here, so no hash is taken for it.
      if (seen.error || seen.cancelled) return seen
    }
    if (!collectRenderHashes) return {}
    // The push happens after the hash has succeeded. An attempt that fails leaves no entry, and a
    // frame that is drawn again still has one hash.
    const hash = async () => renderHashes.push(await hashCanvas(runtime))
    return runStep(hash, signal, `Hashing failed for export frame ${frameNumber}`)
  }

  return async ({ frameNumber, timestamp, duration, signal }) => {
    const outcome = await drawer.draw(frameNumber, signal, (runtime, drawn) =>
      readFrame(runtime, drawn, frameNumber, signal),
    )
    if (outcome.error || outcome.cancelled) return outcome
    // NV12 at this size without padding, which matches the length of the buffer.
    const layout = { format: 'NV12' as const, codedWidth: width, codedHeight: height }
    return {
      frame: new VideoFrame(nv12, { ...layout, colorSpace: VIDEO_COLOURS, timestamp, duration }),
    }
  }
}

/**
 * For requests that end before `encodeMp4` is called. From there on the encoder sees to the sink,
 * but here it has to be aborted by hand.
 */
function refuse(sink: OutputSink, reason: string, outcome: StepOutcome): ExportResult {
  abortSink(sink, reason)
  const nothing = { frameCount: 0, durationSeconds: 0, elapsedMs: 0, bytesWritten: 0 }
  return { ...nothing, warnings: [], renderHashes: [], ...outcome }
}

/** Writes a project, or a range of its frames, into the sink as an MP4. */
export async function exportProject(
  snapshot: CompositionSnapshot,
  options: ProjectExportOptions,
): Promise<ExportResult> {
  const { project, media } = snapshot
  const { sink, signal, onProgress } = options
  // Asked before the range is checked, so an export that is both cancelled and out of range counts
  // as cancelled.
  if (signal?.aborted) return refuse(sink, CANCELLED_REASON, { cancelled: true })
  const range = exportRangeOf(snapshot, options)
  const refusal = checkExportRange(snapshot, range)
  if (refusal) return refuse(sink, refusal.reason, { error: refusal.error })

  const drawer = createLastingFrameDrawer(() =>
    createExportFrameDrawer(snapshot, range, options.decoding),
  )
  const renderHashes: string[] = []
  try {
    const outcome = await encodeMp4({
      ...range,
      width: project.display.width,
      height: project.display.height,
      sink,
      signal,
      onProgress,
      audioPlan: options.audio === 'mix' ? planAudio(project, media) : undefined,
      renderFrame: createRenderFrame(drawer, project.display, options, renderHashes),
    })
    const { error: cause } = outcome
    // Stays undefined when nothing failed. Otherwise the first error remains reachable as the
    // cause.
    const error = cause && new Error(`Project export failed: ${cause.message}`, { cause })
    return { ...outcome, error, renderHashes }
  } finally {
    // Runs after the encoder has finished with the drawer, and also when `encodeMp4` throws.
    drawer.dispose()
  }
}
