export type BlendMode = 'normal' | 'add' | 'screen' | 'multiply'

/** For premultiplied colour; `false` replaces the output. */
export const setBlending = (gl: WebGL2RenderingContext, blend?: BlendMode | boolean): void => {
  if (blend === false) {
    gl.disable(gl.BLEND)
    return
  }
  gl.enable(gl.BLEND)
  if (blend === 'add') gl.blendFunc(gl.ONE, gl.ONE)
  else if (blend === 'screen') gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_COLOR)
  else if (blend === 'multiply') {
    gl.blendFuncSeparate(gl.DST_COLOR, gl.ONE_MINUS_SRC_ALPHA, gl.ONE, gl.ONE_MINUS_SRC_ALPHA)
  } else gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA)
}
