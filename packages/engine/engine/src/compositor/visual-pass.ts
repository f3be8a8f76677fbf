/*
 * Brackets the drawing of one picture: the opening resets canvas, viewport and masks and moves
 * compiles along, the close trims caches and flushes. `textCache.active` lets one pass run at a
 * time, and `textCache.pass` numbers them for whatever measures age in passes.
 */
import { releaseIdleComposites } from './caches/composites.ts'
import { invalidateFontGeneration } from './caches/font-generation.ts'
import { deleteTransientRasters, evictIdleRasters } from './caches/rasters.ts'
import { trimTexturePool } from './caches/texture-pool.ts'
import type { Compositor } from './compositor.ts'
import { bindCanvas, clearBoundOutput } from './drawing/targets.ts'
import { resizeCanvas } from './gl/context.ts'
import { startQueuedShaders } from './shaders/shader-catalogue.ts'

/** Opens the drawing of one picture. */
export const beginVisualPass = (
  compositor: Compositor,
  width: number,
  height: number,
  { clear = true }: { clear?: boolean } = {},
): void => {
  const { gl, canvas, textCache } = compositor
  if (textCache.active) throw new Error('Visual pass is already active')
  resizeCanvas(canvas, width, height)
  bindCanvas(gl)
  gl.viewport(0, 0, width, height)
  // Scissor and colour mask both limit a clear, so they are reset before it.
  gl.disable(gl.SCISSOR_TEST)
  gl.colorMask(true, true, true, true)
  if (clear) clearBoundOutput(gl)
  textCache.pass += 1
  textCache.active = true
  invalidateFontGeneration()
  // Follows the new pass number, by which programs submitted in the last pass count as done.
  startQueuedShaders(compositor)
}

/** Lets go of what the pass left unused, and sends its work to the GPU. */
export const endVisualPass = (compositor: Compositor): void => {
  const { gl, textCache, multisample } = compositor
  if (!textCache.active) throw new Error('Visual pass is not active')
  try {
    if (multisample && multisample.overBudgetPass !== textCache.pass) {
      multisample.overBudgetPass = undefined
    }
    evictIdleRasters(compositor)
    deleteTransientRasters(compositor)
    releaseIdleComposites(compositor)
    trimTexturePool(compositor.texturePool)
    gl.flush()
  } finally {
    // Runs even if the clean-up throws, or no further pass could open.
    textCache.pending.clear()
    textCache.active = false
  }
}
