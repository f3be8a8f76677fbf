import { withPooledTexture } from '../caches/texture-pool.ts'
import type { Compositor } from '../compositor.ts'
import { drawWithProgram } from '../drawing/draw-quad.ts'
import { bindCanvas } from '../drawing/targets.ts'
import { WebGLContextLostError } from '../gl/context.ts'
import { withBoundTexture } from '../gl/textures.ts'
import type { Size } from '../gl/textures.ts'
import { buildPassProgram } from '../shaders/pass-program.ts'
import { NV12_FRAGMENT } from '../shaders/video-sources.ts'

export type PictureFormat = 'rgba' | 'nv12'

export const pictureByteLength = (format: PictureFormat, width: number, height: number): number =>
  format === 'rgba' ? width * height * 4 : (width * height * 3) / 2

const readBound = (gl: WebGL2RenderingContext, { width, height }: Size, into: Uint8Array): void =>
  gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, into)

const readRgba = ({ gl }: Compositor, size: Size, bytes: Uint8Array): void => {
  bindCanvas(gl)
  readBound(gl, size, bytes)
  const stride = size.width * 4
  const spare = new Uint8Array(stride)
  for (let top = 0, bottom = bytes.length - stride; top < bottom; top += stride, bottom -= stride) {
    spare.set(bytes.subarray(top, top + stride))
    bytes.copyWithin(top, bottom, bottom + stride)
    bytes.set(spare, bottom)
  }
}

/** Packs on the GPU, so that a byte and a half a pixel come back instead of four. */
const packNv12 = (compositor: Compositor, picture: Size, packed: Size, into: Uint8Array): void => {
  const { gl, texturePool } = compositor
  const { width, height } = picture
  const program = (compositor.nv12Pass ??= buildPassProgram(compositor, NV12_FRAGMENT))
  withPooledTexture(texturePool, width, height, (frame) => {
    bindCanvas(gl)
    withBoundTexture(gl, frame.texture, () => {
      gl.copyTexSubImage2D(gl.TEXTURE_2D, 0, 0, 0, 0, 0, width, height)
    })
    withPooledTexture(texturePool, packed.width, packed.height, (target) => {
      drawWithProgram(compositor, program, frame, {
        target,
        blend: false,
        sourceSampling: 'nearest',
        uniforms: { u_width: width, u_height: height },
      })
      readBound(gl, packed, into)
    })
  })
}

const readNv12 = (compositor: Compositor, picture: Size, bytes: Uint8Array): void => {
  const { width, height } = picture
  if (width % 2 !== 0 || height % 2 !== 0) {
    throw new Error(`An NV12 picture has an even width and height, not ${width}x${height}`)
  }
  const packed = { width: Math.ceil(width / 4), height: (height * 3) / 2 }
  const stride = packed.width * 4
  const rows = stride === width ? bytes : new Uint8Array(stride * packed.height)
  try {
    packNv12(compositor, picture, packed, rows)
  } finally {
    bindCanvas(compositor.gl)
  }
  if (rows === bytes) return
  for (let row = 0; row < packed.height; row += 1) {
    bytes.set(rows.subarray(row * stride, row * stride + width), row * width)
  }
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
