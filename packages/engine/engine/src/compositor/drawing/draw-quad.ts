/*
 * Draws a textured quad, the operation on which the other two exported functions build. A draw
 * checks its options, binds and limits the output, sets blending, fills in the uniforms, binds the
 * textures and issues six vertices. Since other operations leave the context's state as they used
 * it, each draw sets viewport, scissor, blending and program itself. The program must be in use
 * before the uniform helpers run, because uniform calls act on the current program.
 */
import type { Compositor } from '../compositor.ts'
import { setBlending } from '../gl/blending.ts'
import { resizeCanvas } from '../gl/context.ts'
import type { ShaderProgram, StandardUniforms } from '../gl/programs.ts'
import { bindTextureUnit, unbindTextureUnits } from '../gl/samplers.ts'
import type { CompositorTexture, Size } from '../gl/textures.ts'
import { floatList, setUniform } from '../gl/uniform-values.ts'
import { isPixelForPixel } from './pixel-for-pixel.ts'
import type { DrawQuadOptions, SourceSampling } from './quad-options.ts'
import { bindCanvas, bindTarget, clearBoundOutput, refuseFeedback } from './targets.ts'

const NO_TINT = [1, 1, 1, 1]
const WHOLE_SOURCE = { x: 0, y: 0, width: 1, height: 1 }
/**
 * Two triangles of three vertices.
 */
const QUAD_VERTICES = 6

const bindOutput = (compositor: Compositor, options: DrawQuadOptions): Size => {
  const { gl, canvas } = compositor
  // The canvas keeps its present size unless the options name another.
  const {
    target,
    outputWidth: width = canvas.width,
    outputHeight: height = canvas.height,
  } = options
  // A target wins over the output sizes, which then have no effect. The returned size is what
  // viewport, clip and placement are worked out from.
  if (target) {
    bindTarget(compositor, target)
    return target
  }
  resizeCanvas(canvas, width, height)
  bindCanvas(gl)
  return { width, height }
}

const limitOutput = (
  gl: WebGL2RenderingContext,
  output: Size,
  { viewport = output, clip, units = 1 }: DrawQuadOptions,
): void => {
  gl.viewport(0, 0, viewport.width, viewport.height)
  if (!clip) {
    // An earlier draw may have left the test on, and its box would cut this one.
    gl.disable(gl.SCISSOR_TEST)
    return
  }
  gl.enable(gl.SCISSOR_TEST)
  // Clips are given in units with y counted from the top, while the scissor box counts pixels from
  // the bottom. With an output 100 high, 2 pixels per unit and a clip at y 10 with height 20, the
  // box starts at 100 - 20 - 40 = 40 and is 40 high. Negative sizes would be a WebGL error, so
  // they become 0 and nothing is drawn.
  gl.scissor(
    Math.round(clip.x * units),
    Math.round(output.height - clip.y * units - clip.height * units),
    Math.max(0, Math.round(clip.width * units)),
    Math.max(0, Math.round(clip.height * units)),
  )
}

const setPlacement = (
  gl: WebGL2RenderingContext,
  uniforms: StandardUniforms,
  output: Size,
  options: DrawQuadOptions,
): void => {
  const { units = 1, sceneQuad, reflectX, reflectY } = options
  // `units` is the number of pixels per unit: an output 1920 wide at 2 is placed in coordinates
  // 960 wide. Without a position or size, the quad is centred and covers the whole output.
  const outputWidth = output.width / units
  const outputHeight = output.height / units
  const { width = outputWidth, height = outputHeight } = options
  gl.uniform2f(uniforms.canvasSize, outputWidth, outputHeight)
  gl.uniform2f(uniforms.center, options.x ?? outputWidth / 2, options.y ?? outputHeight / 2)
  // Reflection travels as a negative size, so it needs no uniform of its own.
  gl.uniform2f(uniforms.size, reflectX ? -width : width, reflectY ? -height : height)
  gl.uniform1f(uniforms.rotation, options.rotation ?? 0)
  gl.uniform2f(uniforms.skew, options.skewX ?? 0, options.skewY ?? 0)
  // Written on every draw, because a program keeps its uniforms and the previous quad may have set
  // 1. Corners and projection can stay stale while this is 0.
  gl.uniform1f(uniforms.sceneQuad, sceneQuad ? 1 : 0)
  if (!sceneQuad) return
  gl.uniform2fv(uniforms.corners, floatList(sceneQuad.corners))
  gl.uniformMatrix3fv(uniforms.projection, false, floatList(sceneQuad.projection))
}

const setColouring = (
  gl: WebGL2RenderingContext,
  uniforms: StandardUniforms,
  { flipY, opacity = 1, tint = NO_TINT, sourceWindow = WHOLE_SOURCE }: DrawQuadOptions,
): void => {
  // The source has unit 0 in every draw; further textures start at unit 1.
  gl.uniform1i(uniforms.frame, 0)
  gl.uniform1f(uniforms.flipY, flipY ? 1 : 0)
  gl.uniform1f(uniforms.opacity, opacity)
  gl.uniform4fv(uniforms.tint, floatList(tint))
  // The window is in fractions of the source: x 0.25 with width 0.5 selects from 0.25 to 0.75.
  gl.uniform2f(uniforms.uvOffset, sourceWindow.x, sourceWindow.y)
  gl.uniform2f(uniforms.uvScale, sourceWindow.width, sourceWindow.height)
}

const samplerFor = (compositor: Compositor, sampling?: SourceSampling): WebGLSampler => {
  if (sampling === 'mipmap') return compositor.mipmapSampler
  if (sampling === 'nearest') return compositor.nearestSampler
  // Takes both `linear` and a missing choice.
  if (typeof sampling !== 'object') return compositor.sampler
  const { gl, lodSampler } = compositor
  // Equal lower and upper limits pin the sampler to one level. It is shared by all draws, so the
  // level is set anew at each use.
  gl.samplerParameterf(lodSampler, gl.TEXTURE_MIN_LOD, sampling.lod)
  gl.samplerParameterf(lodSampler, gl.TEXTURE_MAX_LOD, sampling.lod)
  return lodSampler
}

/**
 * An explicit `maskFlipY` of false counts; only a missing one falls back to `flipY`.
 */
export const maskFlipOf = ({ maskFlipY, flipY }: DrawQuadOptions): number =>
  (maskFlipY ?? flipY) ? 1 : 0

type ExtraTexture = { location: WebGLUniformLocation | null; texture: WebGLTexture; name: string }

/** Sets what a mask or a shader adds to a draw, and gives the textures it reads beside the source. */
const setParameters = (
  gl: WebGL2RenderingContext,
  program: ShaderProgram,
  options: DrawQuadOptions,
): ExtraTexture[] => {
  const { mask, shader, target } = options
  if (!mask && !shader) return []
  const uniforms = mask ? { u_maskFlipY: maskFlipOf(options) } : options.uniforms
  const textures = mask ? { u_mask: mask } : options.textures
  for (const [name, value] of Object.entries(uniforms ?? {})) setUniform(gl, program, name, value)
  return Object.entries(textures ?? {}).map(([name, texture]) => {
    const parameter = program.parameters.get(name)
    // Catches a name the program lacks as well as a parameter that is not a texture.
    if (parameter?.type !== gl.SAMPLER_2D) throw new Error(`Unknown shader sampler ${name}`)
    // WebGL does not allow a draw to read the texture it writes to.
    refuseFeedback(mask ? 'Mask' : 'Shader', texture, target)
    return { location: parameter.location, texture: texture.texture, name }
  })
}

/** The compositor's one primitive: a placed, textured quad, into a texture or onto the canvas. */
export const drawQuad = (
  compositor: Compositor,
  source: CompositorTexture | undefined,
  options: DrawQuadOptions = {},
): void => {
  const { gl } = compositor
  const { shader, mask, target } = options
  // A custom shader can make its picture without a source; the built-in programs cannot. This
  // check and the next two come before any state is changed.
  if (!source && !shader) throw new Error('Draw without a source needs a shader')
  refuseFeedback('Draw', source, target)
  if (mask && shader)
    throw new Error('Apply a mask as a separate source pass after a custom shader')
  const program = shader ?? (mask ? compositor.maskPass : compositor.quadPass)

  const output = bindOutput(compositor, options)
  limitOutput(gl, output, options)
  setBlending(gl, options.blend)
  if (options.clear) clearBoundOutput(gl)
  gl.useProgram(program.program)
  setPlacement(gl, program.uniforms, output, options)
  setColouring(gl, program.uniforms, options)
  const extras = setParameters(gl, program, options)

  // When texels and pixels coincide, nearest sampling takes each texel unblended. Custom shaders
  // are excluded, as they may read elsewhere, and an explicit `sourceSampling` overrides the
  // choice.
  const isExact = !shader && source && isPixelForPixel(source, output, options)
  const sampling = options.sourceSampling ?? (isExact ? 'nearest' : 'linear')
  bindTextureUnit(gl, 0, source?.texture ?? null, samplerFor(compositor, sampling))
  // Two extra textures get units 1 and 2, and with the source three units are unbound at the end.
  extras.forEach(({ location, texture, name }, index) => {
    bindTextureUnit(gl, index + 1, texture, samplerFor(compositor, options.sampling?.[name]))
    gl.uniform1i(location, index + 1)
  })
  gl.bindVertexArray(compositor.vao)
  gl.drawArrays(gl.TRIANGLES, 0, QUAD_VERTICES)
  gl.bindVertexArray(null)
  // Keeps the rule that no texture stays bound between operations, so a later draw can use any of
  // these as its target.
  unbindTextureUnits(gl, extras.length + 1)
}

/**
 * `shader` is spread last and so replaces one already in the options.
 */
export const drawWithProgram = (
  compositor: Compositor,
  shader: ShaderProgram,
  source: CompositorTexture | undefined,
  options: DrawQuadOptions = {},
): void => drawQuad(compositor, source, { ...options, shader })

/** Shows a finished picture on the canvas, over opaque black. */
export const presentTexture = (
  compositor: Compositor,
  texture: CompositorTexture,
  options: DrawQuadOptions = {},
): void => {
  const { gl } = compositor
  // A resize by the draw would wipe the black again.
  bindOutput(compositor, { ...options, target: undefined })
  // Clearing obeys the scissor test, so a box left on would blacken only part of the canvas. The
  // draw below sets the clip again from its own options.
  gl.disable(gl.SCISSOR_TEST)
  clearBoundOutput(gl, [0, 0, 0, 1])
  drawQuad(compositor, texture, options)
}
