import type { Paint, PaletteSlots } from '@kavrix/editor-document'

import type { Compositor } from '../compositor.ts'
import { drawWithProgram, maskFlipOf } from '../drawing/draw-quad.ts'
import type { DrawQuadOptions } from '../drawing/quad-options.ts'
import type { Size } from '../gl/textures.ts'
import { paintUniforms } from './paint-uniforms.ts'

/** Fills a quad with a colour or a gradient, through `mask` when there is one. */
export const drawPaint = (
  compositor: Compositor,
  paint: Paint,
  palette: PaletteSlots | undefined,
  { mask, ...options }: DrawQuadOptions & Size,
): void =>
  drawWithProgram(compositor, compositor.paintPass, undefined, {
    ...options,
    uniforms: {
      ...paintUniforms(paint, options.width, options.height, palette),
      u_masked: mask ? 1 : 0,
      u_maskFlipY: maskFlipOf(options),
    },
    textures: mask && { u_mask: mask },
  })
