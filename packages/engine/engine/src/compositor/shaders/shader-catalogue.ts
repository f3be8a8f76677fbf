/*
 * Holds linked programs by id and moves new ones there in steps: `requestShaders` queues or
 * submits, `startQueuedShaders` collects finished compiles and fills the free places at the start
 * of a pass, and `shaderProgramFor` serves draws. Submitting and asking for the result are kept
 * apart, since a status query can block until the driver is done. A failed id stays in
 * `failedShaders`, so later requests skip it. The steps share the compositor's maps, and
 * `textCache.pass` serves as their clock.
 */
import { CONTEXT_LOST_MESSAGE, gpuTrace, WebGLContextLostError } from '../gl/context.ts'
import { created } from '../gl/created.ts'
import { compileFailureText, linkFailureText, reflectProgram } from '../gl/programs.ts'
import type { ShaderProgram } from '../gl/programs.ts'
import { buildPassProgram, deleteShaderProgram } from './pass-program.ts'
import { QUAD_VERTEX } from './quad-sources.ts'

/** Compiles the programs of coming frames ahead of time, so that no draw waits for the driver. */

const PARALLEL_SHADER_COMPILES = 2
/**
 * Asked for only when the extension was granted; otherwise passes are counted instead.
 */
const COMPLETION_STATUS = 0x91b1

export type ShaderRequest = { id: string; fragment: string; vertex?: string }
export type ShaderCatalogue = Map<string, ShaderProgram>

/**
 * The shaders are kept beside the program because a failure is explained from their logs; they are
 * deleted once the compile is finished.
 */
type ShaderCompile = {
  program: WebGLProgram
  vertex: WebGLShader
  fragment: WebGLShader
  submittedPass: number
}

export type ShaderCatalogueState = {
  readonly shaderCatalogue: ShaderCatalogue
  readonly compilingShaders: Map<string, ShaderCompile>
  readonly queuedShaders: Map<string, Omit<ShaderRequest, 'id'>>
  readonly failedShaders: Map<string, string>
  /**
   * `compiledAtDraw` counts builds for other catalogues too, but not a draw that waits for a
   * compile already submitted.
   */
  readonly shaderStats: { submitted: number; compiledAtDraw: number }
  /** Once an owner announces programs, one that a draw has to compile is a breach. */
  demandsShaders: boolean
  readonly parallelShaderCompile: boolean
}

type Compiler = ShaderCatalogueState & {
  readonly gl: WebGL2RenderingContext
  readonly textCache: { readonly pass: number }
}

export const createShaderCatalogueState = (gl: WebGL2RenderingContext): ShaderCatalogueState => ({
  shaderCatalogue: new Map(),
  compilingShaders: new Map(),
  queuedShaders: new Map(),
  failedShaders: new Map(),
  shaderStats: { submitted: 0, compiledAtDraw: 0 },
  demandsShaders: false,
  parallelShaderCompile: gl.getExtension('KHR_parallel_shader_compile') !== null,
})

/** Asks for no status, so nothing waits. */
const submitShaderCompile = (
  compositor: Compiler,
  id: string,
  fragmentSource: string,
  vertexSource = QUAD_VERTEX,
): void => {
  const { gl } = compositor
  const program = gl.createProgram()
  const compile = (kind: GLenum, source: string): WebGLShader => {
    const shader = gl.createShader(kind)
    // Tells a lost context apart from a plain failure to create, before the general check below.
    if (!shader && gl.isContextLost()) throw new WebGLContextLostError()
    const made = created(program && shader, 'WebGL program')
    gl.shaderSource(made, source)
    gl.compileShader(made)
    gl.attachShader(program, made)
    return made
  }
  const vertex = compile(gl.VERTEX_SHADER, vertexSource)
  const fragment = compile(gl.FRAGMENT_SHADER, fragmentSource)
  // Linking goes ahead without looking at the compile status: a shader that failed makes the link
  // fail, and `finishShaderCompile` finds that out later.
  gl.linkProgram(program)
  const submittedPass = compositor.textCache.pass
  compositor.compilingShaders.set(id, { program, vertex, fragment, submittedPass })
  compositor.shaderStats.submitted += 1
}

/** Without the extension, a pass is the time a driver is given before it is made to answer. */
const isShaderCompileDone = (compositor: Compiler, compile: ShaderCompile): boolean =>
  compositor.parallelShaderCompile
    ? compositor.gl.getProgramParameter(compile.program, COMPLETION_STATUS) !== false
    : compile.submittedPass < compositor.textCache.pass

/**
 * Takes the first log that is not empty among shaders that failed to compile, the vertex shader's
 * first, and turns to the link log when there is none.
 */
const failureTextOf = (gl: WebGL2RenderingContext, compile: ShaderCompile): string => {
  // Has to come first, as a lost context answers status queries with null and would look like a
  // failed compile.
  if (gl.isContextLost()) return CONTEXT_LOST_MESSAGE
  const log = [compile.vertex, compile.fragment]
    .filter((shader) => !gl.getShaderParameter(shader, gl.COMPILE_STATUS))
    .map((shader) => gl.getShaderInfoLog(shader))
    .find(Boolean)
  return log ? compileFailureText(log) : linkFailureText(gl.getProgramInfoLog(compile.program))
}

const finishShaderCompile = (compositor: Compiler, id: string, compile: ShaderCompile): void => {
  const { gl, shaderCatalogue } = compositor
  const { program } = compile
  compositor.compilingShaders.delete(id)
  // Blocks if the driver is still at work, which is why passes ask `isShaderCompileDone` first,
  // while a draw accepts the wait.
  const isLinked = Boolean(gl.getProgramParameter(program, gl.LINK_STATUS))
  if (!isLinked) compositor.failedShaders.set(id, failureTextOf(gl, compile))
  // A program already in the catalogue stays, since draws may have been handed it; the newcomer is
  // deleted, as is one that failed to link.
  if (isLinked && !shaderCatalogue.has(id)) shaderCatalogue.set(id, reflectProgram(gl, program))
  else gl.deleteProgram(program)
  // Comes after the failure text, which reads these shaders' logs; a linked program works on
  // without them.
  gl.deleteShader(compile.vertex)
  gl.deleteShader(compile.fragment)
}

/** Queues the programs; with `submit` starts them at once and gives the ids not yet finished. */
export const requestShaders = (
  compositor: Compiler,
  requests: readonly ShaderRequest[],
  submit: boolean,
): string[] => {
  const { shaderCatalogue, failedShaders, compilingShaders, queuedShaders } = compositor
  // Set even for an empty list, and not reset in this module.
  compositor.demandsShaders = true
  const unfinished: string[] = []
  for (const { id, fragment, vertex } of requests) {
    // A failed program counts as settled, so a caller that waits for an empty result is not held
    // up by it for ever.
    if (shaderCatalogue.has(id) || failedShaders.has(id)) continue
    const compile = compilingShaders.get(id)
    if (!submit) {
      if (!compile) queuedShaders.set(id, { fragment, vertex })
      continue
    }
    // Without this, the next pass would compile the same program a second time.
    queuedShaders.delete(id)
    // Starts regardless of the limit on compiles at a time, which binds only the queue.
    if (!compile) submitShaderCompile(compositor, id, fragment, vertex)
    else if (isShaderCompileDone(compositor, compile)) finishShaderCompile(compositor, id, compile)
    // Covers programs submitted just now and those still at work; one that has just finished or
    // failed has left the map.
    if (compilingShaders.has(id)) unfinished.push(id)
  }
  return unfinished
}

export const startQueuedShaders = (compositor: Compiler): void => {
  const { compilingShaders, queuedShaders } = compositor
  for (const [id, compile] of compilingShaders) {
    // Finishing comes before the queue because it frees places. Without the extension, a program
    // submitted in pass 4 is done from pass 5 on.
    if (isShaderCompileDone(compositor, compile)) finishShaderCompile(compositor, id, compile)
  }
  const limit = compositor.parallelShaderCompile ? PARALLEL_SHADER_COMPILES : 1
  for (const [id, { fragment, vertex }] of queuedShaders) {
    // Submitted requests may have pushed the size past the limit, so equality would not do.
    if (compilingShaders.size >= limit) break
    // A Map allows deleting the current entry while it is walked; the ones behind it are still
    // visited.
    queuedShaders.delete(id)
    submitShaderCompile(compositor, id, fragment, vertex)
  }
}

/** The program for a draw, at the price of waiting for the driver when it is not ready. */
export const shaderProgramFor = (
  compositor: Compiler,
  catalogue: ShaderCatalogue,
  id: string,
  source: () => string,
): ShaderProgram => {
  const ready = catalogue.get(id)
  if (ready) return ready
  // The draw settles this id now, so a queued copy would be wasted work.
  compositor.queuedShaders.delete(id)
  const isOwnCatalogue = catalogue === compositor.shaderCatalogue
  const compile = compositor.compilingShaders.get(id)
  // Does not ask whether the compile is done: waiting for it costs no more than starting afresh.
  if (isOwnCatalogue && compile) finishShaderCompile(compositor, id, compile)
  // Still empty if that compile failed; the build below then runs into the failure again, where
  // the draw can see it.
  const finished = catalogue.get(id)
  if (finished) return finished
  compositor.shaderStats.compiledAtDraw += 1
  if (compositor.demandsShaders && isOwnCatalogue) gpuTrace.SHADER_COMPILED_AT_DRAW({ program: id })
  // `source` is called only here, so a draw that finds its program ready never puts the text
  // together.
  const program = buildPassProgram(compositor, source())
  catalogue.set(id, program)
  return program
}

export const destroyShaderCatalogue = (compositor: Compiler): void => {
  const { gl, shaderCatalogue, compilingShaders } = compositor
  for (const program of shaderCatalogue.values()) deleteShaderProgram(compositor, program)
  // Unfinished compiles still own their two shaders, so these go along with the program.
  for (const { program, vertex, fragment } of compilingShaders.values()) {
    gl.deleteProgram(program)
    gl.deleteShader(vertex)
    gl.deleteShader(fragment)
  }
  shaderCatalogue.clear()
  compilingShaders.clear()
  compositor.queuedShaders.clear()
  compositor.failedShaders.clear()
}
