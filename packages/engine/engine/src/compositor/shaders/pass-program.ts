import { linkProgram, reflectProgram } from '../gl/programs.ts'
import type { ShaderProgram } from '../gl/programs.ts'
import { QUAD_VERTEX } from './quad-sources.ts'

/** Links at once; programs that a document brings along go through the catalogue instead. */
export const buildPassProgram = (
  { gl }: { gl: WebGL2RenderingContext },
  fragmentSource: string,
  vertexSource = QUAD_VERTEX,
): ShaderProgram => reflectProgram(gl, linkProgram(gl, vertexSource, fragmentSource))

export const deleteShaderProgram = (
  { gl }: { gl: WebGL2RenderingContext },
  { program }: ShaderProgram,
): void => gl.deleteProgram(program)
