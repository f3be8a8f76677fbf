/*
 * Builds and frees the GPU objects for drawing indexed triangles whose vertices carry a position,
 * a texture coordinate and a colour. Creation links the shader pair first, because the vertex
 * array records its layout by the attribute locations of that program. The buffers get no storage
 * here, and the sampler map starts empty; destruction frees whatever samplers it has gathered by
 * then along with the rest.
 */
import { created } from './created.ts'
import { linkProgram, reflectProgram } from './programs.ts'
import type { ShaderProgram } from './programs.ts'

/** The program and streamed buffers through which indexed, coloured triangles are drawn. */
export type SceneBatch = {
  readonly program: ShaderProgram
  readonly vao: WebGLVertexArrayObject
  readonly buffers: Readonly<Record<'positions' | 'uvs' | 'colors' | 'indices', WebGLBuffer>>
  /** By sampling and wrap, made on first use. */
  readonly samplers: Map<string, WebGLSampler>
}

const VERTEX = `#version 300 es
precision highp float;
uniform mat3 projectionMatrix;
uniform mat3 translationMatrix;
uniform vec4 tint;
in vec2 aVertexPosition;
in vec2 aTextureCoord;
in vec4 aColor;
out vec2 v_uv;
out vec4 v_colour;

void main() {
  vec3 place = projectionMatrix * translationMatrix * vec3(aVertexPosition, 1.0);
  gl_Position = vec4(place.xy, 0.0, 1.0);
  v_uv = aTextureCoord;
  v_colour = aColor * tint;
}
`

const FRAGMENT = `#version 300 es
precision mediump float;
uniform sampler2D uSampler;
in highp vec2 v_uv;
in vec4 v_colour;
out vec4 outColor;

void main() {
  outColor = texture(uSampler, v_uv) * v_colour;
}
`

const NAME = 'the scene batch geometry'

export const createSceneBatch = (gl: WebGL2RenderingContext): SceneBatch => {
  const program = reflectProgram(gl, linkProgram(gl, VERTEX, FRAGMENT))
  const vao = created(gl.createVertexArray(), NAME)
  // Works only while the vertex array is bound: enabling the attribute and pointing it at the
  // buffer are both stored there.
  const attributeBuffer = (name: string, size: number, type: GLenum): WebGLBuffer => {
    const location = gl.getAttribLocation(program.program, name)
    if (location < 0) throw new Error(`Missing attribute ${name}`)
    const buffer = created(gl.createBuffer(), NAME)
    gl.bindBuffer(gl.ARRAY_BUFFER, buffer)
    gl.enableVertexAttribArray(location)
    // Bytes are normalised and floats are not, so a colour byte of 255 reaches the shader as 1.0.
    // A stride of 0 means the values are tightly packed.
    gl.vertexAttribPointer(location, size, type, type !== gl.FLOAT, 0, 0)
    return buffer
  }
  gl.bindVertexArray(vao)
  const buffers = {
    positions: attributeBuffer('aVertexPosition', 2, gl.FLOAT),
    uvs: attributeBuffer('aTextureCoord', 2, gl.FLOAT),
    colors: attributeBuffer('aColor', 4, gl.UNSIGNED_BYTE),
    indices: created(gl.createBuffer(), NAME),
  }
  // Unbound so that later attribute calls elsewhere cannot alter this layout.
  gl.bindVertexArray(null)
  return { program, vao, buffers, samplers: new Map() }
}

export const destroySceneBatch = (gl: WebGL2RenderingContext, batch: SceneBatch): void => {
  gl.deleteProgram(batch.program.program)
  gl.deleteVertexArray(batch.vao)
  for (const buffer of Object.values(batch.buffers)) gl.deleteBuffer(buffer)
  for (const sampler of batch.samplers.values()) gl.deleteSampler(sampler)
  // Emptied so that a deleted sampler cannot be found again by its key.
  batch.samplers.clear()
}
