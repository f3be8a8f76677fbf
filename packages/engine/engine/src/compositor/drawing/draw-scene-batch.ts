/*
 * Draws one indexed triangle or line batch from a single texture over what the target already
 * holds. The call first refuses a target it can't use, then sets program, uniforms, output limits
 * and blending, uploads the geometry and issues one draw. Samplers, vertex array and buffers live
 * on the compositor and are reused from batch to batch. Scissor, stencil and colour mask are
 * shared GL state, so they are reset at the end for whatever draws next.
 */
import type { Compositor } from '../compositor.ts'
import { setBlending } from '../gl/blending.ts'
import type { BlendMode } from '../gl/blending.ts'
import { bindTextureUnit, createSampler, unbindTextureUnits } from '../gl/samplers.ts'
import type { CompositorTexture, Rectangle, Size } from '../gl/textures.ts'
import { setUniform } from '../gl/uniform-values.ts'
import type { NumberList } from '../gl/uniform-values.ts'
import { bindCanvas, bindTarget, refuseFeedback, requireStencil } from './targets.ts'

export type SceneGeometry = {
  positions: Float32Array
  uvs: Float32Array
  /** One a vertex: premultiplied red, green, blue and alpha bytes in memory order. */
  colors: Uint32Array | Uint8Array
  indices: Uint16Array | Uint32Array
  lines?: boolean
}

/** Draws only where the stencil equals `ref`; with `write`, changes the stencil and no colour. */
export type SceneStencil = { ref: number; write?: 'increment' | 'decrement' }

export type SceneBatchOptions = {
  target: CompositorTexture
  texture: CompositorTexture
  projection: NumberList
  translation?: NumberList
  tint?: NumberList
  viewport?: Size
  /** In pixels, with rows counted from the bottom. */
  scissor?: Rectangle
  stencil?: SceneStencil
  blend?: BlendMode
  sampling?: 'mipmap' | 'linear'
  wrap?: 'repeat' | 'clamp'
}

const IDENTITY = [1, 0, 0, 0, 1, 0, 0, 0, 1]
const NO_TINT = [1, 1, 1, 1]

const samplerFor = (
  { gl, sceneBatch: { samplers } }: Compositor,
  { sampling = 'linear', wrap = 'clamp' }: SceneBatchOptions,
): WebGLSampler => {
  // Sampling and wrap together form the key, so the defaults give `linear:clamp`, and each
  // combination is created once per compositor.
  const key = `${sampling}:${wrap}`
  const sampler = samplers.get(key) ?? createSampler(gl, { filter: sampling, wrap })
  samplers.set(key, sampler)
  return sampler
}

const limitOutput = (gl: WebGL2RenderingContext, options: SceneBatchOptions): void => {
  const { target, viewport = target, scissor, stencil } = options
  gl.viewport(0, 0, viewport.width, viewport.height)
  if (scissor) {
    gl.enable(gl.SCISSOR_TEST)
    gl.scissor(scissor.x, scissor.y, scissor.width, scissor.height)
  } else gl.disable(gl.SCISSOR_TEST)
  if (!stencil) return
  const { ref, write } = stencil
  gl.enable(gl.STENCIL_TEST)
  // Colour is masked off while the stencil is being written, so a mask shape leaves no pixels of
  // its own.
  gl.colorMask(!write, !write, !write, !write)
  gl.stencilFunc(gl.EQUAL, ref, 0xff)
  // Only pixels that pass the test change. With `ref` 0 and `increment`, a shape turns 0 into 1,
  // and a later batch with `ref` 1 draws inside that shape alone; `decrement` with `ref` 1 takes
  // it away again.
  gl.stencilOp(gl.KEEP, gl.KEEP, write ? (write === 'increment' ? gl.INCR : gl.DECR) : gl.KEEP)
}

const streamGeometry = ({ gl, sceneBatch }: Compositor, geometry: SceneGeometry): void => {
  // The element buffer binding belongs to the vertex array, so this must be bound before the
  // indices are.
  gl.bindVertexArray(sceneBatch.vao)
  for (const name of ['positions', 'uvs', 'colors', 'indices'] as const) {
    const kind = name === 'indices' ? gl.ELEMENT_ARRAY_BUFFER : gl.ARRAY_BUFFER
    gl.bindBuffer(kind, sceneBatch.buffers[name])
    gl.bufferData(kind, geometry[name], gl.STREAM_DRAW)
  }
}

export const drawSceneBatch = (
  compositor: Compositor,
  geometry: SceneGeometry,
  options: SceneBatchOptions,
): void => {
  const { gl } = compositor
  const { program } = compositor.sceneBatch
  const { target, texture } = options
  // Both checks come before any GL state changes, so a refused batch leaves nothing to undo.
  refuseFeedback('Draw', texture, target)
  if (options.stencil) requireStencil(target)
  const sampler = samplerFor(compositor, options)

  gl.useProgram(program.program)
  setUniform(gl, program, 'projectionMatrix', options.projection)
  setUniform(gl, program, 'translationMatrix', options.translation ?? IDENTITY)
  setUniform(gl, program, 'tint', options.tint ?? NO_TINT)
  bindTarget(compositor, target)
  limitOutput(gl, options)
  setBlending(gl, options.blend)
  streamGeometry(compositor, geometry)
  bindTextureUnit(gl, 0, texture.texture, sampler)
  const { indices, lines } = geometry
  // The index type must match the array's element width, or the uploaded bytes would be read as
  // other vertices.
  const indexType = indices instanceof Uint32Array ? gl.UNSIGNED_INT : gl.UNSIGNED_SHORT
  gl.drawElements(lines ? gl.LINES : gl.TRIANGLES, indices.length, indexType, 0)

  unbindTextureUnits(gl, 1)
  gl.bindVertexArray(null)
  gl.disable(gl.STENCIL_TEST)
  gl.disable(gl.SCISSOR_TEST)
  // Clears obey the colour mask too, so a mask left off after a stencil write would make later
  // clears do nothing.
  gl.colorMask(true, true, true, true)
  bindCanvas(gl)
}
