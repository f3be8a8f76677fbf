/*
 * Stands in for texture copying in tests by drawing each requested region into its own canvas. The
 * canvas travels as the texture's handle, from which later copies and the frame number reader take
 * it back. A shared set tracks the textures that tests have yet to close.
 */
import { frameNumberOf } from '@kavrix/desktop-media/testing/frame-number'

import type { CopyFrame, FrameCopy, FrameTexture } from '../video/index.ts'

/** Copies decoded frames into canvases: what the compositor does with textures, without one. */

const draw = (picture: CanvasImageSource, size: FrameCopy, copy: FrameCopy): OffscreenCanvas => {
  const canvas = new OffscreenCanvas(copy.width, copy.height)
  // Without a region the whole source is scaled to the copy's size.
  const { x, y, width, height } = copy.region ?? { x: 0, y: 0, ...size }
  canvas
    .getContext('2d', { willReadFrequently: true })!
    .drawImage(picture, x, y, width, height, 0, 0, copy.width, copy.height)
  return canvas
}

export const canvasOf = ({ handle }: FrameTexture): OffscreenCanvas => handle as OffscreenCanvas

export type CanvasCopier = {
  copyFrame: CopyFrame
  /** Copies that are not closed yet. */
  readonly open: ReadonlySet<FrameTexture>
}

export const createCanvasCopier = (): CanvasCopier => {
  const open = new Set<FrameTexture>()
  return {
    open,
    copyFrame: (source, copies) =>
      copies.map((copy) => {
        // The source is either an earlier copy, whose canvas is drawn again, or a decoded frame,
        // measured by its display size.
        const canvas =
          'copy' in source
            ? draw(canvasOf(source.copy), source.copy, copy)
            : draw(
                source.colour,
                { width: source.colour.displayWidth, height: source.colour.displayHeight },
                copy,
              )
        const { width, height } = copy
        const texture: FrameTexture = {
          width,
          height,
          handle: canvas,
          // Closing only removes the texture from the set; its canvas stays readable, and a second
          // close changes nothing.
          close: () => open.delete(texture),
        }
        open.add(texture)
        return texture
      }),
  }
}

/** The number that test videos carry in each picture. */
export const numberShownBy = (texture: FrameTexture): number => {
  const { width, height } = texture
  return frameNumberOf(canvasOf(texture).getContext('2d')!.getImageData(0, 0, width, height))
}
