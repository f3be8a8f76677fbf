/*
 * Reads the canvas back into memory as RGBA or NV12. The length of the caller's array is checked
 * first, then one of two readers fills it, and last the context is checked for loss. RGBA rows are
 * put in order on the CPU, while NV12 goes through a pooled texture and is packed on the GPU.
 */
import { withPooledTexture } from '../caches/texture-pool.ts'
import type { Compositor } from '../compositor.ts'
import { bindCanvas } from '../drawing/targets.ts'
import { WebGLContextLostError } from '../gl/context.ts'
import { withBoundTexture } from '../gl/textures.ts'
import type { Size } from '../gl/textures.ts'
import { readPackedNv12 } from './pack-nv12.ts'

export type PictureFormat = 'rgba' | 'nv12'

/**
 * NV12 takes a byte and a half per pixel: 16x4 is 96 bytes, against 256 as RGBA.
 */
export const pictureByteLength = (format: PictureFormat, width: number, height: number): number =>
  format === 'rgba' ? width * height * 4 : (width * height * 3) / 2

const readRgba = ({ gl }: Compositor, { width, height }: Size, bytes: Uint8Array): void => {
  bindCanvas(gl)
  gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, bytes)
  const stride = width * 4
  const spare = new Uint8Array(stride)
  // WebGL returns the bottom row first, so rows are swapped in place from both ends inwards. With
  // three rows the outer two change places and the middle one stays.
  for (let top = 0, bottom = bytes.length - stride; top < bottom; top += stride, bottom -= stride) {
    spare.set(bytes.subarray(top, top + stride))
    bytes.copyWithin(top, bottom, bottom + stride)
    bytes.set(spare, bottom)
  }
}

const readNv12 = (compositor: Compositor, { width, height }: Size, bytes: Uint8Array): void => {
  const { gl, texturePool } = compositor
  withPooledTexture(texturePool, width, height, (frame) => {
    // The packing shader samples a texture, so the canvas is copied into one first. The copy keeps
    // the bottom row first, as packNv12 expects.
    bindCanvas(gl)
    withBoundTexture(gl, frame.texture, () => {
      gl.copyTexSubImage2D(gl.TEXTURE_2D, 0, 0, 0, 0, 0, width, height)
    })
    readPackedNv12(compositor, frame, bytes)
  })
}

/** Fills `bytes` with what the canvas shows, top row first. */
export const readFramePixels = (
  compositor: Compositor,
  format: PictureFormat,
  width: number,
  height: number,
  bytes: Uint8Array,
): void => {
  const length = pictureByteLength(format, width, height)
  if (bytes.length !== length) {
    throw new Error(
      `A ${width}x${height} ${format} picture takes ${length} bytes, not ${bytes.length}`,
    )
  }
  const read = format === 'rgba' ? readRgba : readNv12
  read(compositor, { width, height }, bytes)
  // A lost context reads nothing and says nothing: the bytes would be those of an earlier frame.
  if (compositor.gl.isContextLost()) throw new WebGLContextLostError()
}
