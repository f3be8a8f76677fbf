export type BlendMode = 'normal' | 'add' | 'screen' | 'multiply'

/**
 * "multiply" makes a clip black wherever the output is clear, and so takes an opaque one. Over any
 * other, "shade" followed by "behind" does the same and leaves the clip as it is where it is alone.
 * "brighten" and "lighten" are "add" and "screen" for light that leaves the output as clear as it was.
 */
export type QuadBlend = BlendMode | 'shade' | 'behind' | 'brighten' | 'lighten' | boolean

/** For premultiplied colour; `false` replaces the output. */
export const setBlending = (gl: WebGL2RenderingContext, blend?: QuadBlend): void => {
  if (blend === false) {
    gl.disable(gl.BLEND)
    return
  }
  gl.enable(gl.BLEND)
  if (blend === 'add') gl.blendFunc(gl.ONE, gl.ONE)
  else if (blend === 'screen') gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_COLOR)
  else if (blend === 'multiply') {
    gl.blendFuncSeparate(gl.DST_COLOR, gl.ONE_MINUS_SRC_ALPHA, gl.ONE, gl.ONE_MINUS_SRC_ALPHA)
  } else if (blend === 'shade') {
    gl.blendFuncSeparate(gl.DST_COLOR, gl.ONE_MINUS_SRC_ALPHA, gl.ZERO, gl.ONE)
  } else if (blend === 'brighten') gl.blendFuncSeparate(gl.ONE, gl.ONE, gl.ZERO, gl.ONE)
  else if (blend === 'lighten') {
    gl.blendFuncSeparate(gl.ONE, gl.ONE_MINUS_SRC_COLOR, gl.ZERO, gl.ONE)
  } else if (blend === 'behind') gl.blendFunc(gl.ONE_MINUS_DST_ALPHA, gl.ONE)
  else gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA)
}
