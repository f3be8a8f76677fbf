/*
 * Binds, clears and checks the outputs that draws go to. A target with its own framebuffer is
 * bound as it is; any other is attached to the framebuffer passed in, which targets therefore
 * share. The clears leave the canvas bound and the scissor off.
 */
import type { Rgba } from '@kavrix/editor-document'

import type { CompositorTexture } from '../gl/textures.ts'

type Framebuffered = { gl: WebGL2RenderingContext; framebuffer: WebGLFramebuffer }

const TRANSPARENT: Readonly<Rgba> = [0, 0, 0, 0]

export const bindCanvas = (gl: WebGL2RenderingContext): void =>
  gl.bindFramebuffer(gl.FRAMEBUFFER, null)

export const bindTarget = ({ gl, framebuffer }: Framebuffered, target: CompositorTexture): void => {
  gl.bindFramebuffer(gl.FRAMEBUFFER, target.framebuffer ?? framebuffer)
  // Attaching the texture here would replace the colour storage of the target's own framebuffer.
  if (target.framebuffer) return
  gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, target.texture, 0)
}

/** Within the scissor, when that is on. */
export const clearBoundOutput = (gl: WebGL2RenderingContext, colour = TRANSPARENT): void => {
  gl.clearColor(...colour)
  gl.clear(gl.COLOR_BUFFER_BIT)
}

/** The colour is premultiplied. */
export const clearTexture = (
  compositor: Framebuffered,
  target: CompositorTexture,
  colour = TRANSPARENT,
): void => {
  const { gl } = compositor
  bindTarget(compositor, target)
  gl.viewport(0, 0, target.width, target.height)
  gl.disable(gl.SCISSOR_TEST)
  clearBoundOutput(gl, colour)
  bindCanvas(gl)
}

export const requireStencil = (target: CompositorTexture): void => {
  if (!target.framebuffer) throw new Error('A stencil mask needs a frame with a stencil')
}

export const clearStencil = (compositor: Framebuffered, target: CompositorTexture): void => {
  const { gl } = compositor
  requireStencil(target)
  bindTarget(compositor, target)
  gl.disable(gl.SCISSOR_TEST)
  // Stencil clears obey the write mask, so all eight bits are opened first.
  gl.stencilMask(0xff)
  gl.clearStencil(0)
  gl.clear(gl.STENCIL_BUFFER_BIT)
  bindCanvas(gl)
}

export const refuseFeedback = (
  reader: 'Draw' | 'Mask' | 'Shader',
  sampled: CompositorTexture | undefined,
  target: CompositorTexture | undefined,
): void => {
  // Compares textures, not the objects around them, so a copy with another framebuffer still
  // counts as the same. Without a target, nothing is refused.
  if (sampled && sampled.texture === target?.texture) {
    throw new Error(`${reader} cannot sample its output texture`)
  }
}
