import { created } from './created.ts'

export type Size = { width: number; height: number }
export type Rectangle = Size & { x: number; y: number }

/** Premultiplied RGBA, eight bits a channel. */
export type CompositorTexture = Size & {
  texture: WebGLTexture
  /** Only on the target of multisampled drawing, which has a stencil too. */
  framebuffer?: WebGLFramebuffer
}

const sizeLimits = new WeakMap<WebGL2RenderingContext, number>()

/** Asked once, as the question waits for the GPU process. A lost context knows no limit. */
export const maxTextureSizeOf = (gl: WebGL2RenderingContext): number => {
  let limit = sizeLimits.get(gl)
  if (limit === undefined) {
    limit = (gl.getParameter(gl.MAX_TEXTURE_SIZE) as number | null) ?? Infinity
    sizeLimits.set(gl, limit)
  }
  return limit
}

/** Beyond its limit WebGL only sets an error flag, and the picture would silently be missing. */
export const checkTextureSize = (gl: WebGL2RenderingContext, { width, height }: Size): void => {
  const limit = maxTextureSizeOf(gl)
  if (width > limit || height > limit) {
    throw new Error(`A ${width}x${height} texture exceeds the maximum texture size of ${limit}`)
  }
}

/** No texture stays bound: a sampler that a later draw leaves unset would read its own target. */
export const withBoundTexture = (
  gl: WebGL2RenderingContext,
  texture: WebGLTexture,
  change: () => void,
): void => {
  gl.bindTexture(gl.TEXTURE_2D, texture)
  try {
    change()
  } finally {
    gl.bindTexture(gl.TEXTURE_2D, null)
  }
}

const allocate = (gl: WebGL2RenderingContext, width: number, height: number): void => {
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA8, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, null)
}

export const createTexture = (
  gl: WebGL2RenderingContext,
  width: number,
  height: number,
): CompositorTexture => {
  checkTextureSize(gl, { width, height })
  const texture = created(gl.createTexture(), 'WebGL texture')
  withBoundTexture(gl, texture, () => {
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR)
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.LINEAR)
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE)
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE)
    allocate(gl, width, height)
  })
  return { texture, width, height }
}

/** The contents do not survive a change of size. */
export const resizeTexture = (
  gl: WebGL2RenderingContext,
  texture: CompositorTexture,
  width: number,
  height: number,
): void => {
  if (texture.width === width && texture.height === height) return
  checkTextureSize(gl, { width, height })
  withBoundTexture(gl, texture.texture, () => allocate(gl, width, height))
  texture.width = width
  texture.height = height
}

export const textureBytes = ({ width, height }: Size): number => width * height * 4
