/*
 * Assembles a transition's fragment shader: shared declarations, the catalogue body and a `main`
 * that calls the body's `transition`, all converted to GLSL ES 3 at high precision.
 */
import { toGlslEs3 } from '../shader-dialect/index.ts'
import { TRANSITIONS } from './catalogue/index.ts'

// Drawn textures hold their top row last; bodies count rows from the top.
const HEAD = /* glsl */ `
varying vec2 vTextureCoord;
uniform sampler2D uSampler;
uniform sampler2D uSampler2;
uniform float progress;
uniform float ratio;
uniform vec2 u_canvasSize;

vec4 getFromColor(vec2 uv) { return texture2D(uSampler, vec2(uv.x, 1.0 - uv.y)); }
vec4 getToColor(vec2 uv) { return texture2D(uSampler2, vec2(uv.x, 1.0 - uv.y)); }
`

/**
 * Flips the row to match bodies that count from the top: on a canvas 90 high, y = 0.5 becomes
 * 89.5.
 */
const FRAGMENT_FROM_TOP = 'vec4(gl_FragCoord.x, u_canvasSize.y - gl_FragCoord.y, gl_FragCoord.zw)'

const MAIN = 'void main() { gl_FragColor = transition(vTextureCoord); }'

export const transitionProgramIdOf = (id: string): string => `transition:${id}`

export const transitionShaderSource = (id: string): string => {
  const definition = TRANSITIONS.find((entry) => entry.id === id)
  if (!definition) throw new Error(`Unknown transition shader: ${id}`)
  // Only the body is rewritten, before the shared text is joined to it.
  const body = definition.transitionSrc.replace(/\bgl_FragCoord\b/g, FRAGMENT_FROM_TOP)
  return toGlslEs3(`${HEAD}${body}\n\n${MAIN}\n`, 'highp')
}
