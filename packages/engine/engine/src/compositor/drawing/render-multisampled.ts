/*
 * Renders into a shared multisampled frame, then copies the result into an ordinary texture with
 * its rows turned over. The frame is created on first use, kept on the compositor and resized to
 * each target. Storage above the budget is given up after the render, even when the render throws.
 */
import { getDeviceBudgets } from '../../device/index.ts'
import { withPooledTexture } from '../caches/texture-pool.ts'
import type { Compositor } from '../compositor.ts'
import { gpuTrace } from '../gl/context.ts'
import { created } from '../gl/created.ts'
import { createMultisampleFrame, resizeMultisampleFrame } from '../gl/multisample-frame.ts'
import type { MultisampleFrame } from '../gl/multisample-frame.ts'
import type { CompositorTexture } from '../gl/textures.ts'
import { bindCanvas, bindTarget, clearStencil, clearTexture } from './targets.ts'

/** Samples can only be resolved in place, so turning the rows over takes a second copy. */
const resolve = (
  compositor: Compositor,
  frame: MultisampleFrame,
  target: CompositorTexture,
): void => {
  const { gl, texturePool } = compositor
  const { width, height } = target
  // Swapping `top` and `bottom` turns the rows over: `copy(height, 0)` writes the first source row
  // last.
  const copy = (top: number, bottom: number): void =>
    gl.blitFramebuffer(0, 0, width, height, 0, top, width, bottom, gl.COLOR_BUFFER_BIT, gl.NEAREST)
  withPooledTexture(texturePool, width, height, (resolved) => {
    // Blits obey the scissor, so one left on would cut the copy.
    gl.disable(gl.SCISSOR_TEST)
    bindTarget(compositor, resolved)
    // `bindTarget` binds both reading and drawing, so the read side must be redirected after it.
    gl.bindFramebuffer(gl.READ_FRAMEBUFFER, frame.framebuffer)
    copy(0, height)
    // The compositor's own framebuffer still holds `resolved` for reading, so the target needs
    // another to be drawn into.
    const framebuffer = created(gl.createFramebuffer(), 'WebGL framebuffer')
    bindTarget({ gl, framebuffer }, target)
    gl.bindFramebuffer(gl.READ_FRAMEBUFFER, compositor.framebuffer)
    copy(height, 0)
    gl.deleteFramebuffer(framebuffer)
  })
}

const dropOversizedStorage = ({ gl, textCache }: Compositor, frame: MultisampleFrame): void => {
  const { bytes: requiredBytes, maxBytes: budgetBytes, width, height } = frame
  if (requiredBytes <= budgetBytes) return
  // Read before the next line overwrites it, so the trace is sent only if no pass was recorded
  // yet.
  const isReported = frame.overBudgetPass !== undefined
  frame.overBudgetPass = textCache.pass
  resizeMultisampleFrame(gl, frame, { width: 0, height: 0 })
  bindCanvas(gl)
  if (isReported) return
  const deviceClass = getDeviceBudgets().device.gpuClass
  gpuTrace.TEXT_FRAME_BUDGET({ requiredBytes, budgetBytes, width, height, deviceClass })
}

/** Replaces the target with what `render` draws, antialiased, its top row first. */
export const renderMultisampled = (
  compositor: Compositor,
  target: CompositorTexture,
  render: (target: CompositorTexture) => void,
): void => {
  const { gl } = compositor
  compositor.multisample ??= createMultisampleFrame(gl, getDeviceBudgets().gpu.textFrame)
  const frame = compositor.multisample
  // Keeps the target's texture, so feedback checks still recognise it, while drawing goes to the
  // multisampled frame.
  const multisampled = { ...target, framebuffer: frame.framebuffer }
  try {
    resizeMultisampleFrame(gl, frame, target)
    clearTexture(compositor, multisampled)
    clearStencil(compositor, multisampled)
    render(multisampled)
    resolve(compositor, frame, target)
  } finally {
    bindCanvas(gl)
    dropOversizedStorage(compositor, frame)
  }
}
