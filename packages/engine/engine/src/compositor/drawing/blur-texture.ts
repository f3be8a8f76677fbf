import { acquireFilledTexture, releaseTexture, withPooledTexture } from '../caches/texture-pool.ts'
import type { Compositor } from '../compositor.ts'
import type { CompositorTexture } from '../gl/textures.ts'
import { GAUSSIAN25_REACH, GAUSSIAN9_REACH } from '../shaders/blur-sources.ts'
import { drawQuad } from './draw-quad.ts'
import type { DrawQuadOptions } from './quad-options.ts'

type Kernel = 'gaussian9' | 'gaussian25'

/** Taps on each side of the middle one. */
const REACHES = { gaussian9: GAUSSIAN9_REACH, gaussian25: GAUSSIAN25_REACH }

/** In pixels: taps further apart leave a grid. */
const WIDEST_STEP = 2

const blurOnce = (
  compositor: Compositor,
  texture: CompositorTexture,
  radius: number,
  kind: Kernel,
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

/** Gives a pooled texture in the source's row order; the taps reach `radius` pixels each way. */
export const blurTexture = (
  compositor: Compositor,
  texture: CompositorTexture,
  radius: number,
  kind: Kernel = 'gaussian9',
): CompositorTexture => {
  const blurred = blurOnce(compositor, texture, radius, kind)
  const step = radius / REACHES[kind]
  if (!(step > WIDEST_STEP)) return blurred
  try {
    // A second, small blur closes the gaps between the taps.
    return blurTexture(compositor, blurred, step, kind)
  } finally {
    releaseTexture(compositor.texturePool, blurred)
  }
}
