/*
 * Compiles and links shader pairs, then lists the uniforms of a linked program. linkProgram comes
 * first and owns its shaders until it returns or throws; reflectProgram takes the finished program
 * and looks up its locations once, so that drawing need not ask the driver by name. Failures that
 * come from a lost context are thrown as WebGLContextLostError rather than as faults of the
 * shader.
 */
import { WebGLContextLostError } from './context.ts'
import { created } from './created.ts'

const STANDARD_UNIFORMS = {
  frame: 'u_texture',
  flipY: 'u_flipY',
  opacity: 'u_opacity',
  tint: 'u_tint',
  canvasSize: 'u_canvasSize',
  center: 'u_center',
  size: 'u_size',
  rotation: 'u_rotation',
  skew: 'u_skew',
  sceneQuad: 'u_sceneQuad',
  corners: 'u_corners',
  projection: 'u_projection',
  uvOffset: 'u_uvOffset',
  uvScale: 'u_uvScale',
} as const

/** Null where a program does without one; setting such a location does nothing. */
export type StandardUniforms = Record<keyof typeof STANDARD_UNIFORMS, WebGLUniformLocation | null>

export type ShaderParameter = { location: WebGLUniformLocation | null; type: GLenum }

export type ShaderProgram = {
  program: WebGLProgram
  /** Every active uniform under the name the context reports: arrays end in "[0]". */
  parameters: ReadonlyMap<string, ShaderParameter>
  uniforms: StandardUniforms
}

export const compileFailureText = (log: string | null): string =>
  `WebGL shader compile failed: ${log || 'unknown error'}`

export const linkFailureText = (log: string | null): string =>
  `WebGL program link failed: ${log || 'unknown error'}`

/**
 * After a loss the status queries fail as they do for a bad shader, so the context is asked before
 * the text is believed.
 */
const failureOf = (gl: WebGL2RenderingContext, text: string): Error =>
  gl.isContextLost() ? new WebGLContextLostError() : new Error(text)

const compileShader = (gl: WebGL2RenderingContext, kind: GLenum, source: string): WebGLShader => {
  if (gl.isContextLost()) throw new WebGLContextLostError()
  const shader = created(gl.createShader(kind), 'WebGL shader')
  gl.shaderSource(shader, source)
  gl.compileShader(shader)
  if (gl.getShaderParameter(shader, gl.COMPILE_STATUS)) return shader
  // The log has to be read before the shader is deleted.
  const text = compileFailureText(gl.getShaderInfoLog(shader))
  gl.deleteShader(shader)
  throw failureOf(gl, text)
}

/** Waits for the driver. */
export const linkProgram = (
  gl: WebGL2RenderingContext,
  vertexSource: string,
  fragmentSource: string,
): WebGLProgram => {
  // Filled one by one outside the try, so that a vertex shader is still deleted when the fragment
  // shader fails to compile.
  const shaders: WebGLShader[] = []
  try {
    shaders.push(compileShader(gl, gl.VERTEX_SHADER, vertexSource))
    shaders.push(compileShader(gl, gl.FRAGMENT_SHADER, fragmentSource))
    const program = created(gl.createProgram(), 'WebGL program')
    for (const shader of shaders) gl.attachShader(program, shader)
    gl.linkProgram(program)
    if (gl.getProgramParameter(program, gl.LINK_STATUS)) return program
    const text = linkFailureText(gl.getProgramInfoLog(program))
    gl.deleteProgram(program)
    throw failureOf(gl, text)
  } finally {
    // Deleting an attached shader only marks it: a linked program keeps working, and the shader
    // goes when the program does.
    for (const shader of shaders) gl.deleteShader(shader)
  }
}

export const reflectProgram = (
  gl: WebGL2RenderingContext,
  program: WebGLProgram,
): ShaderProgram => {
  const parameters = new Map<string, ShaderParameter>()
  // Uniforms that the linker dropped as unused are not counted. On a lost context the count is
  // null, so the loop does not run and each standard location ends up null.
  const count = gl.getProgramParameter(program, gl.ACTIVE_UNIFORMS) as number
  for (let index = 0; index < count; index += 1) {
    const uniform = gl.getActiveUniform(program, index)
    if (!uniform) continue
    const { name, type } = uniform
    // A uniform inside a named block has no location of its own, so null is stored with its type.
    parameters.set(name, { location: gl.getUniformLocation(program, name), type })
  }
  const locations = Object.entries(STANDARD_UNIFORMS).map(([field, name]) => [
    field,
    (parameters.get(name) ?? parameters.get(`${name}[0]`))?.location ?? null,
  ])
  return { program, parameters, uniforms: Object.fromEntries(locations) as StandardUniforms }
}
