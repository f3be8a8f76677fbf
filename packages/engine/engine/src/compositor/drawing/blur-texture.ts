import { acquireFilledTexture, withPooledTexture } from '../caches/texture-pool.ts'
import type { Compositor } from '../compositor.ts'
import type { CompositorTexture } from '../gl/textures.ts'
import { GAUSSIAN9_REACH } from '../shaders/blur-sources.ts'
import { drawQuad } from './draw-quad.ts'
import type { DrawQuadOptions } from './quad-options.ts'

/** Gives a pooled texture in the source's row order; the taps reach `radius` pixels each way. */
export const blurTexture = (
  compositor: Compositor,
  texture: CompositorTexture,
  radius: number,
  kind: 'gaussian9' | 'gaussian25' = 'gaussian9',
): CompositorTexture => {
  const { texturePool } = compositor
  const width = Math.max(1, texture.width)
  const height = Math.max(1, texture.height)
  const step = Math.max(0, radius) / GAUSSIAN9_REACH
  const inputSize = [width, height, 1 / width, 1 / height]
  const passAlong = (x: number, y: number): DrawQuadOptions =>
    kind === 'gaussian25'
      ? {
          shader: compositor.gaussian25Pass,
          uniforms: { inputSize, uBlurRadius: radius, uDirection: [x, y] },
        }
      : {
          shader: compositor.blurPass,
          uniforms: { u_direction: [(x * step) / width, (y * step) / height] },
        }
  return withPooledTexture(texturePool, width, height, (across) =>
    acquireFilledTexture(texturePool, width, height, (blurred) => {
      drawQuad(compositor, texture, { ...passAlong(1, 0), target: across, blend: false })
      drawQuad(compositor, across, { ...passAlong(0, 1), target: blurred, blend: false })
    }),
  )
}
