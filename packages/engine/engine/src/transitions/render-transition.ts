/*
 * Draws one moment of a transition into a pooled texture. The id selects both the definition,
 * which supplies default uniforms, and the shader program, and the draw then reads `from` and `to`
 * through that program.
 */
import {
  acquireFilledTexture,
  type Compositor,
  type CompositorTexture,
  drawQuad,
  type ShaderCatalogue,
  shaderProgramFor,
} from '../compositor/index.ts'
import { toUniformName } from '../shader-dialect/index.ts'
import { activeUniformsOf, defaultUniformsOf } from '../shader-properties/index.ts'
import { TRANSITIONS } from './catalogue/index.ts'
import { transitionProgramIdOf, transitionShaderSource } from './transition-program.ts'

/**
 * Both pictures and the result are textures filled by drawing, upright with `flipY`. The caller
 * gives the result back to the pool.
 */
export const renderTransition = (
  compositor: Compositor,
  catalogue: ShaderCatalogue,
  from: CompositorTexture,
  to: CompositorTexture,
  id: string,
  progress: number,
  parameters: Readonly<Record<string, unknown>> = {},
): CompositorTexture => {
  // An unknown id throws before a texture is acquired, so a failed call leaves nothing to give
  // back.
  const definition = TRANSITIONS.find((entry) => entry.id === id)
  if (!definition) throw new Error(`Unknown transition: ${id}`)
  const shader = shaderProgramFor(compositor, catalogue, transitionProgramIdOf(id), () =>
    transitionShaderSource(id),
  )
  const given = Object.entries(parameters).map(([key, value]) => [toUniformName(key), value])
  // Later entries win: given parameters replace defaults, but can't replace `progress` or `ratio`.
  const values = {
    ...defaultUniformsOf(definition.properties),
    ...Object.fromEntries(given),
    progress,
    ratio: from.width / from.height,
  }
  // The result takes its size from `from`, and `to` is bound only when the program has a
  // `uSampler2` parameter.
  return acquireFilledTexture(compositor.texturePool, from.width, from.height, (target) =>
    drawQuad(compositor, from, {
      shader,
      target,
      clear: true,
      blend: false,
      uniforms: activeUniformsOf(values, shader.parameters),
      textures: shader.parameters.has('uSampler2') ? { uSampler2: to } : {},
    }),
  )
}
