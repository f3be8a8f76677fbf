import type { ClipStroke, Paint, PaletteSlots } from '@kavrix/editor-document'

import type { Compositor } from '../compositor.ts'
import { drawQuad, drawWithProgram } from '../drawing/draw-quad.ts'
import type { DrawQuadOptions } from '../drawing/quad-options.ts'
import { shrunkSampling } from '../drawing/shrunk-sampling.ts'
import type { CompositorTexture, Size } from '../gl/textures.ts'
import { paintUniforms } from './paint-uniforms.ts'

export type ClipGeometry = {
  /** Fractions of the shorter side, clockwise from the corner of the source's first pixel. */
  cornerRadius?: readonly number[]
  /** Drawn inside the edge; its width is in the units of the draw. */
  stroke?: Omit<ClipStroke, 'paint'> & { paint?: Paint }
}

export type ClipGeometryOptions = DrawQuadOptions &
  Size & {
    /** The reflection that the corners follow, when a later draw will reflect this one. */
    geometryReflection?: { reflectX?: boolean; reflectY?: boolean }
  }

const STROKE_STYLES: readonly string[] = ['solid', 'long_dash', 'dash', 'dot']
const CORNERS = [0, 1, 2, 3]

/** Like `drawQuad`, with corners and a stroke; smooth where it is turned or much smaller. */
export const drawClipGeometry = (
  compositor: Compositor,
  source: CompositorTexture,
  { cornerRadius, stroke }: ClipGeometry,
  options: ClipGeometryOptions,
  palette: PaletteSlots = {},
): void => {
  const sourceSampling = shrunkSampling(compositor, source, options)
  const isTurned = Boolean(options.rotation || options.skewX || options.skewY)
  if (!cornerRadius && !stroke && !isTurned) {
    drawQuad(compositor, source, { ...options, sourceSampling })
    return
  }
  const { width, height } = options
  const radii = CORNERS.map(
    (corner) => Math.min(0.5, Math.max(0, cornerRadius?.[corner] ?? 0)) * Math.min(width, height),
  )
  const { reflectX, reflectY } = options.geometryReflection ?? options
  drawWithProgram(compositor, compositor.geometryPass, source, {
    ...options,
    sourceSampling,
    uniforms: {
      u_radiiX: radii,
      u_radiiY: radii,
      u_maskAxes: [reflectX ? -1 : 1, reflectY ? -1 : 1],
      u_thickness: stroke?.width ?? 0,
      u_style: stroke ? STROKE_STYLES.indexOf(stroke.style) + 1 : 0,
      ...paintUniforms(stroke?.paint ?? '#000000', width, height, palette),
    },
  })
}
