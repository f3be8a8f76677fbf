import { checkTextureSize, withBoundTexture } from './textures.ts'
import type { CompositorTexture, Size } from './textures.ts'

type Uploader = { gl: WebGL2RenderingContext; uploadMs: number }

const imageSizeOf = (source: TexImageSource): Size =>
  'displayWidth' in source
    ? { width: source.displayWidth, height: source.displayHeight }
    : { width: source.width, height: source.height }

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
      gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA8, gl.RGBA, gl.UNSIGNED_BYTE, source)
    })
    Object.assign(texture, size)
  } finally {
    gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false)
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false)
    compositor.uploadMs += performance.now() - startedAt
  }
}
