export type ShaderPrecision = 'highp' | 'mediump'

const REPLACEMENTS: readonly (readonly [word: RegExp, becomes: string])[] = [
  [/\bvarying\b/g, 'in'],
  [/\bvTextureCoord\b/g, 'v_uv'],
  [/\buSampler\b/g, 'u_texture'],
  [/\btexture2D\b/g, 'texture'],
  [/\bgl_FragColor\b/g, 'outColor'],
  // A reserved word since GLSL ES 3.00.
  [/\bactive\b/g, 'effectActive'],
]

/** Turns a filter text in the scene graph's GLSL 1 dialect into a fragment shader for a quad. */
export const toGlslEs3 = (source: string, precision: ShaderPrecision = 'highp'): string => {
  const body = REPLACEMENTS.reduce((text, [word, becomes]) => text.replace(word, becomes), source)
  return `#version 300 es\nprecision ${precision} float;\nout vec4 outColor;\n${body}`
}
