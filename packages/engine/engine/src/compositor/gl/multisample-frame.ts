import { created } from './created.ts'
import type { Size } from './textures.ts'

/** Where vector shapes are drawn with smooth edges and a stencil. 0 x 0 while it has no storage. */
export type MultisampleFrame = Size & {
  readonly framebuffer: WebGLFramebuffer
  readonly color: WebGLRenderbuffer
  readonly depthStencil: WebGLRenderbuffer
  readonly samples: number
  bytes: number
  readonly maxBytes: number
  /** The last pass in which it was larger than its budget. */
  overBudgetPass?: number
}

const MOST_SAMPLES = 4
/** Four of colour, four of depth and stencil. */
const BYTES_PER_SAMPLE = 8
const NAME = 'the multisampled frame'

export const createMultisampleFrame = (
  gl: WebGL2RenderingContext,
  maxBytes: number,
): MultisampleFrame => ({
  framebuffer: created(gl.createFramebuffer(), NAME),
  color: created(gl.createRenderbuffer(), NAME),
  depthStencil: created(gl.createRenderbuffer(), NAME),
  samples: Math.min(MOST_SAMPLES, gl.getParameter(gl.MAX_SAMPLES) as number),
  width: 0,
  height: 0,
  bytes: 0,
  maxBytes,
})

/** Leaves the frame's framebuffer bound. */
export const resizeMultisampleFrame = (
  gl: WebGL2RenderingContext,
  frame: MultisampleFrame,
  { width, height }: Size,
): void => {
  gl.bindFramebuffer(gl.FRAMEBUFFER, frame.framebuffer)
  if (frame.width === width && frame.height === height) return
  const samples = width > 0 ? frame.samples : 0
  const attach = (buffer: WebGLRenderbuffer, format: GLenum, attachment: GLenum): void => {
    gl.bindRenderbuffer(gl.RENDERBUFFER, buffer)
    gl.renderbufferStorageMultisample(gl.RENDERBUFFER, samples, format, width, height)
    gl.framebufferRenderbuffer(gl.FRAMEBUFFER, attachment, gl.RENDERBUFFER, buffer)
  }
  attach(frame.color, gl.RGBA8, gl.COLOR_ATTACHMENT0)
  attach(frame.depthStencil, gl.DEPTH24_STENCIL8, gl.DEPTH_STENCIL_ATTACHMENT)
  gl.bindRenderbuffer(gl.RENDERBUFFER, null)
  Object.assign(frame, { width, height, bytes: width * height * samples * BYTES_PER_SAMPLE })
}

export const destroyMultisampleFrame = (
  gl: WebGL2RenderingContext,
  frame: MultisampleFrame,
): void => {
  gl.deleteFramebuffer(frame.framebuffer)
  gl.deleteRenderbuffer(frame.color)
  gl.deleteRenderbuffer(frame.depthStencil)
}
