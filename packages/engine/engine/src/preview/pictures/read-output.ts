/*
 * Reads an output's pixels back by uploading the canvas to a temporary texture on the runtime's
 * WebGL context and reading that through a framebuffer.
 */
import { checkPreviewRuntime } from '../runtime/index.ts'
import type { PictureOutput, PreviewRuntime } from '../runtime/index.ts'

/** What the output itself shows, premultiplied and top row first. */
export const readPictureOutput = (runtime: PreviewRuntime, output: PictureOutput) => {
  checkPreviewRuntime(runtime)
  const shown = [...runtime.pictures.values()].find((picture) => picture.output === output)?.shown
  if (!shown) throw new Error('The output shows no picture: draw one first')
  const gl = runtime.graphics?.visual.gl
  if (!gl) throw new Error('The runtime has no GPU context to read the output through')
  // The size is the one recorded when the picture was presented; at four bytes a pixel, 640x360
  // takes 921,600 bytes.
  const { width, height } = shown
  const rgba = new Uint8Array(width * height * 4)
  const texture = gl.createTexture()
  const framebuffer = gl.createFramebuffer()
  try {
    gl.bindTexture(gl.TEXTURE_2D, texture)
    // Keeps the colours multiplied by alpha and unconverted, so the bytes match what the canvas
    // holds.
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, true)
    gl.pixelStorei(gl.UNPACK_COLORSPACE_CONVERSION_WEBGL, gl.NONE)
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, output)
    gl.bindFramebuffer(gl.FRAMEBUFFER, framebuffer)
    gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0)
    gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, rgba)
  } finally {
    // The compositor uses this context too, so the upload settings return to the WebGL defaults
    // even when a call throws; otherwise later uploads would inherit them.
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false)
    gl.pixelStorei(gl.UNPACK_COLORSPACE_CONVERSION_WEBGL, gl.BROWSER_DEFAULT_WEBGL)
    gl.bindFramebuffer(gl.FRAMEBUFFER, null)
    gl.bindTexture(gl.TEXTURE_2D, null)
    gl.deleteFramebuffer(framebuffer)
    gl.deleteTexture(texture)
  }
  return { rgba, width, height }
}
