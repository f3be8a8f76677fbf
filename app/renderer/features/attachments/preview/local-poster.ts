import type { DesktopMediaFile } from '@kavrix/desktop-bridge'
import { ticksToSeconds } from '@kavrix/editor-document'
import {
  createHttpRangeSource,
  mediaSpanTicks,
  openVideoIndex,
  VideoDecoderStallError,
} from '@kavrix/engine'

import type { LocalPreview } from '../local-attachment.ts'
import { type FrameDecoding, readFrameAt } from './first-frame.ts'

const POSTER_WIDTH = 168
const JPEG_QUALITY = 0.8
const POSTER_SECONDS = 1
const READ_LIMIT_MS = 30_000

class PreviewReadTimeoutError extends Error {
  override readonly name = 'PreviewReadTimeoutError'
  readonly code = 'preview-timed-out'

  constructor(limitMs: number) {
    super(`Reading a local video for its preview took longer than ${limitMs} ms`)
  }
}

class PosterCanvasMissingError extends Error {
  override readonly name = 'PosterCanvasMissingError'
  readonly code = 'no-canvas-context'

  constructor() {
    super('A 2D canvas is not available to draw the poster of a local video')
  }
}

type PosterRequest = FrameDecoding & { signal: AbortSignal; readLimitMs?: number }

/** A video whose decoder stalls, or that takes too long, is still usable: it only has no poster. */
export async function readLocalPoster(
  { url, sizeBytes }: Pick<DesktopMediaFile, 'url' | 'sizeBytes'>,
  { readLimitMs = READ_LIMIT_MS, ...request }: PosterRequest,
): Promise<LocalPreview> {
  const limit = new AbortController()
  const timer = setTimeout(() => limit.abort(new PreviewReadTimeoutError(readLimitMs)), readLimitMs)
  const signal = AbortSignal.any([request.signal, limit.signal])
  let durationSeconds: number | null = null
  try {
    const source = createHttpRangeSource({ id: url, url, size: sizeBytes })
    const video = await openVideoIndex({ assetId: url, key: url, source, signal })
    durationSeconds = ticksToSeconds(mediaSpanTicks(video))
    const seconds = Math.min(POSTER_SECONDS, durationSeconds / 2)
    const frame = await readFrameAt(video, seconds, { ...request, signal })
    return { durationSeconds, posterUrl: drawAndClose(frame), missingPosterCode: null }
  } catch (failure) {
    const error: unknown = signal.aborted ? signal.reason : failure
    if (!(error instanceof VideoDecoderStallError || error instanceof PreviewReadTimeoutError))
      throw error
    console.warn('A local video is ready without a poster', error)
    return { durationSeconds, posterUrl: null, missingPosterCode: error.code }
  } finally {
    clearTimeout(timer)
  }
}

function drawAndClose(frame: VideoFrame): string {
  try {
    const scale = Math.min(1, POSTER_WIDTH / frame.displayWidth)
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(frame.displayWidth * scale)
    canvas.height = Math.max(1, Math.round(frame.displayHeight * scale))
    const context = canvas.getContext('2d')
    if (!context) throw new PosterCanvasMissingError()
    context.imageSmoothingQuality = 'high'
    context.drawImage(frame, 0, 0, canvas.width, canvas.height)
    return canvas.toDataURL('image/jpeg', JPEG_QUALITY)
  } finally {
    frame.close()
  }
}
