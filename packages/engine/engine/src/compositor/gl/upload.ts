import { checkTextureSize, withBoundTexture } from './textures.ts'
import type { CompositorTexture, Size } from './textures.ts'

type Uploader = { gl: WebGL2RenderingContext; uploadMs: number }

const imageSizeOf = (source: TexImageSource): Size =>
  'displayWidth' in source
    ? { width: source.displayWidth, height: source.displayHeight }
    : { width: source.width, height: source.height }

const fillBound = (gl: WebGL2RenderingContext, source: TexImageSource): void => {
  const { TEXTURE_2D, RGBA8, RGBA, UNSIGNED_BYTE } = gl
  if (!(source instanceof ImageData)) {
    gl.texImage2D(TEXTURE_2D, 0, RGBA8, RGBA, UNSIGNED_BYTE, source)
    return
  }
  // Handed over as an image, the same bytes are copied first and take many times as long.
  const { width, height, data } = source
  gl.texImage2D(TEXTURE_2D, 0, RGBA8, width, height, 0, RGBA, UNSIGNED_BYTE, data)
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
    withBoundTexture(gl, texture.texture, () => fillBound(gl, source))
    Object.assign(texture, size)
  } finally {
    gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false)
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false)
    compositor.uploadMs += performance.now() - startedAt
  }
}
