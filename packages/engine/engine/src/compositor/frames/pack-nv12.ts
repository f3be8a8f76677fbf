import { withPooledTexture } from '../caches/texture-pool.ts'
import type { Compositor } from '../compositor.ts'
import { drawWithProgram } from '../drawing/draw-quad.ts'
import { bindCanvas } from '../drawing/targets.ts'
import type { CompositorTexture, Size } from '../gl/textures.ts'
import { buildPassProgram } from '../shaders/pass-program.ts'
import { NV12_FRAGMENT } from '../shaders/video-sources.ts'

/** In texels of four bytes, which pad the rows of some widths. */
const packedSizeOf = ({ width, height }: Size): Size => {
  if (width % 2 !== 0 || height % 2 !== 0) {
    throw new Error(`An NV12 picture has an even width and height, not ${width}x${height}`)
  }
  return { width: Math.ceil(width / 4), height: (height * 3) / 2 }
}

/**
 * Packs a picture whose top row is its last on the GPU, so that a byte and a half a pixel come back
 * instead of four. `read` finds the result in the bound framebuffer.
 */
export const packNv12 = (
  compositor: Compositor,
  picture: CompositorTexture,
  read: (packed: Size) => void,
): Size => {
  const packed = packedSizeOf(picture)
  const program = (compositor.nv12Pass ??= buildPassProgram(compositor, NV12_FRAGMENT))
  try {
    withPooledTexture(compositor.texturePool, packed.width, packed.height, (target) => {
      drawWithProgram(compositor, program, picture, {
        target,
        blend: false,
        sourceSampling: 'nearest',
        uniforms: { u_height: picture.height },
      })
      read(packed)
    })
  } finally {
    bindCanvas(compositor.gl)
  }
  return packed
}

/** Has the packed rows read, and leaves in `bytes` what belongs to the picture. */
export const withoutPadding = (
  { width }: Size,
  packed: Size,
  bytes: Uint8Array,
  read: (rows: Uint8Array) => void,
): void => {
  const stride = packed.width * 4
  if (stride === width) return read(bytes)
  const rows = new Uint8Array(stride * packed.height)
  read(rows)
  for (let row = 0; row < packed.height; row += 1) {
    bytes.set(rows.subarray(row * stride, row * stride + width), row * width)
  }
}

export const readPackedNv12 = (
  compositor: Compositor,
  picture: CompositorTexture,
  bytes: Uint8Array,
): void => {
  const { gl } = compositor
  packNv12(compositor, picture, (packed) =>
    withoutPadding(picture, packed, bytes, (rows) =>
      gl.readPixels(0, 0, packed.width, packed.height, gl.RGBA, gl.UNSIGNED_BYTE, rows),
    ),
  )
}
