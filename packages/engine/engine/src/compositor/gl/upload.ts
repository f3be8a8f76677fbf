import { checkTextureSize, withBoundTexture } from './textures.ts'
import type { CompositorTexture, Size } from './textures.ts'

type Uploader = { gl: WebGL2RenderingContext; uploadMs: number }

const imageSizeOf = (source: TexImageSource): Size =>
  'displayWidth' in source
    ? { width: source.displayWidth, height: source.displayHeight }
    : { width: source.width, height: source.height }

/** In bytes. In one piece, the frames of a video take twice as long. */
const STRIP_BYTES = 2 ** 20

/** Handed over as an image, the same bytes are copied first and take many times as long. */
const fillWithPixels = (
  { gl }: Uploader,
  texture: CompositorTexture,
  { width, height, data }: ImageData,
): void => {
  const { TEXTURE_2D, RGBA8, RGBA, UNSIGNED_BYTE } = gl
  if (texture.width !== width || texture.height !== height) {
    gl.texImage2D(TEXTURE_2D, 0, RGBA8, width, height, 0, RGBA, UNSIGNED_BYTE, null)
  }
  const stride = width * 4
  const strip = Math.ceil(STRIP_BYTES / stride)
  for (let top = 0; top < height; top += strip) {
    const rows = Math.min(strip, height - top)
    const from = top * stride
    gl.texSubImage2D(TEXTURE_2D, 0, 0, top, width, rows, RGBA, UNSIGNED_BYTE, data, from)
  }
}

/** The texture takes the size of the source; `width` and `height` are what the caller expects. */
export const uploadImage = (
  compositor: Uploader,
  texture: CompositorTexture,
  source: TexImageSource,
  width: number,
  height: number,
  flipRows: boolean,
  premultiply: boolean,
): void => {
  const { gl } = compositor
  const size = imageSizeOf(source)
  checkTextureSize(gl, { width, height })
  checkTextureSize(gl, size)
  const startedAt = performance.now()
  gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, flipRows)
  gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, premultiply)
  try {
    withBoundTexture(gl, texture.texture, () => {
      // Rows that are turned over cannot be handed over in strips.
      if (source instanceof ImageData && !flipRows) fillWithPixels(compositor, texture, source)
      else gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA8, gl.RGBA, gl.UNSIGNED_BYTE, source)
    })
    Object.assign(texture, size)
  } finally {
    gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false)
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false)
    compositor.uploadMs += performance.now() - startedAt
  }
}
