/*
 * Sets one uniform of a shader program by name, choosing the WebGL call from the type that was
 * reflected from the program rather than from the value alone. A plain number and a list take
 * separate branches, and an unknown name or an unhandled list type throws.
 */
import type { ShaderProgram } from './programs.ts'

export type NumberList = readonly number[] | Float32Array
export type UniformValue = number | NumberList
export type UniformValues = Readonly<Record<string, UniformValue>>

/** WebGL only reads the lists it is given, whatever its declarations say. */
export const floatList = (values: NumberList): Float32List => values as Float32List

export const setUniform = (
  gl: WebGL2RenderingContext,
  { parameters }: ShaderProgram,
  name: string,
  value: UniformValue,
): void => {
  const parameter = parameters.get(name)
  if (!parameter) {
    // A context lost while the program was reflected reports no uniforms; nothing is drawn anyway.
    if (gl.isContextLost()) return
    throw new Error(`Unknown shader uniform ${name}`)
  }
  const { location, type } = parameter
  if (typeof value === 'number') {
    // WebGL rejects a float call on an int uniform, so these types need the integer one.
    if (type === gl.INT || type === gl.BOOL) gl.uniform1i(location, value)
    else gl.uniform1f(location, value)
    return
  }
  const values = floatList(value)
  // The list form also fills a float array when the location is that of its first element.
  // Matrices are passed untransposed, so their lists run column by column.
  if (type === gl.FLOAT) gl.uniform1fv(location, values)
  else if (type === gl.FLOAT_VEC2) gl.uniform2fv(location, values)
  else if (type === gl.FLOAT_VEC3) gl.uniform3fv(location, values)
  else if (type === gl.FLOAT_VEC4) gl.uniform4fv(location, values)
  else if (type === gl.FLOAT_MAT3) gl.uniformMatrix3fv(location, false, values)
  else if (type === gl.FLOAT_MAT4) gl.uniformMatrix4fv(location, false, values)
  else throw new Error(`Unsupported shader uniform type for ${name}: ${type}`)
}
