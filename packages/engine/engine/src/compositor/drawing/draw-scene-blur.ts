import { withPooledTexture } from '../caches/texture-pool.ts'
import type { Compositor } from '../compositor.ts'
import type { CompositorTexture, Rectangle } from '../gl/textures.ts'
import type { NumberList, UniformValues } from '../gl/uniform-values.ts'
import { blurSteps } from './blur-steps.ts'
import { displayTreeProjection } from './display-tree-projection.ts'
import { drawQuad } from './draw-quad.ts'

/**
 * Draws a piece of a scene, blurred, over a target.
 *
 * `scratch` holds the piece from its origin on, top row first, at `scale` pixels a unit; it is
 * overwritten and stays the caller's. `region` is where the piece lies under the target's
 * `projection`. `strength`, in units, is shared among `quality` passes in each direction.
 */
export const drawSceneBlur = (
  compositor: Compositor,
  scratch: CompositorTexture,
  region: Rectangle,
  target: CompositorTexture,
  projection: NumberList,
  strength: number,
  quality: number,
  scale: number,
): void => {
  const shader = compositor.sceneBlurPass
  const steps = blurSteps(Math.max(1, Math.round(quality)))
  const width = scratch.width / scale
  const height = scratch.height / scale
  const axes = [
    [1 / width, 0],
    [0, 1 / height],
  ]
  const passes = axes.flatMap((u_axis) =>
    steps.map((step): UniformValues => ({
      u_inputSize: [width, height, 1 / width, 1 / height],
      u_axis,
      u_strength: (strength * step) / steps.length,
    })),
  )
  const inPlace = {
    u_projection: displayTreeProjection({ x: 0, y: 0, width, height }, false),
    u_outputFrame: [0, 0, region.width, region.height],
  }
  withPooledTexture(compositor.texturePool, scratch.width, scratch.height, (spare) => {
    let [from, into] = [scratch, spare]
    for (const pass of passes.slice(0, -1)) {
      const uniforms = { ...pass, ...inPlace }
      drawQuad(compositor, from, { target: into, shader, uniforms, clear: true, blend: false })
      ;[from, into] = [into, from]
    }
    const uniforms = {
      ...passes.at(-1),
      u_projection: projection,
      u_outputFrame: [region.x, region.y, region.width, region.height],
    }
    drawQuad(compositor, from, { target, shader, uniforms })
  })
}
