import { created } from './created.ts'

export type SamplerSettings = { filter: 'linear' | 'nearest' | 'mipmap'; wrap?: 'repeat' | 'clamp' }

export const createSampler = (
  gl: WebGL2RenderingContext,
  { filter, wrap }: SamplerSettings,
  name = 'WebGL sampler',
): WebGLSampler => {
  const sampler = created(gl.createSampler(), name)
  const magnification = filter === 'nearest' ? gl.NEAREST : gl.LINEAR
  const minification = filter === 'mipmap' ? gl.LINEAR_MIPMAP_LINEAR : magnification
  const wrapMode = wrap === 'repeat' ? gl.REPEAT : gl.CLAMP_TO_EDGE
  gl.samplerParameteri(sampler, gl.TEXTURE_MIN_FILTER, minification)
  gl.samplerParameteri(sampler, gl.TEXTURE_MAG_FILTER, magnification)
  gl.samplerParameteri(sampler, gl.TEXTURE_WRAP_S, wrapMode)
  gl.samplerParameteri(sampler, gl.TEXTURE_WRAP_T, wrapMode)
  return sampler
}

export const bindTextureUnit = (
  gl: WebGL2RenderingContext,
  unit: number,
  texture: WebGLTexture | null,
  sampler: WebGLSampler | null,
): void => {
  gl.activeTexture(gl.TEXTURE0 + unit)
  gl.bindTexture(gl.TEXTURE_2D, texture)
  gl.bindSampler(unit, sampler)
}

/**
 * Textures go too, not only samplers: a program remembers its units, and WebGL refuses a draw whose
 * target is still bound to one of them. Leaves unit 0 active.
 */
export const unbindTextureUnits = (gl: WebGL2RenderingContext, count: number): void => {
  for (let unit = count - 1; unit >= 0; unit -= 1) bindTextureUnit(gl, unit, null, null)
}
