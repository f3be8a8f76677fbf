import { compositionFrameCount, type EditorDocument } from '@kavrix/editor-document'
import { exportProjectFrames, type RawFrame } from '@kavrix/engine-export'
import { registerKomikaAxis } from '@kavrix/engine/fonts'
import { openProjectMedia } from '@kavrix/engine/session'

import type { MediaStorage } from '../../foundation/desktop-app/index.ts'
import { createMediaResolver, type ResolveMediaPaths } from '../media-resolution/index.ts'

const POSTER_SECONDS = 1
const JPEG_QUALITY = 0.8

registerKomikaAxis()

function posterFrameNumber({ project }: EditorDocument): number {
  const lastFrame = Math.max(0, compositionFrameCount(project) - 1)
  return Math.min(lastFrame, Math.round(POSTER_SECONDS * project.timeline.fps))
}

function encodePosterJpeg({ bytes, width, height }: RawFrame): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')
  if (!context) throw new Error('A 2D canvas is not available for the poster')
  context.putImageData(new ImageData(new Uint8ClampedArray(bytes), width, height), 0, 0)
  return canvas.convertToBlob({ type: 'image/jpeg', quality: JPEG_QUALITY })
}

/** A JPEG of the frame at one second, or of the last frame of a shorter project. */
export async function renderPosterFrame(
  document: EditorDocument,
  resolveMediaPaths: ResolveMediaPaths,
  { storage, signal }: { storage?: MediaStorage; signal?: AbortSignal } = {},
): Promise<Blob> {
  const resolve = createMediaResolver(resolveMediaPaths, storage)
  const lookUp = await resolve(document.media, { signal })
  const { media, missingMedia } = await openProjectMedia(document.media, lookUp, { signal })
  let poster: Promise<Blob> | undefined
  const outcome = await exportProjectFrames(
    { project: document.project, media, missingMedia },
    {
      startFrame: posterFrameNumber(document),
      frameCount: 1,
      decoding: 'latency',
      format: 'rgba',
      signal,
      onFrame: (frame) => (poster = encodePosterJpeg(frame)),
    },
  )
  signal?.throwIfAborted()
  if (outcome.error) throw outcome.error
  if (!poster) throw new Error('The engine rendered no poster frame')
  return poster
}
