/*
 * Takes a source through loading and building to pixels that a test can compare. The player is
 * destroyed when the test finishes, so tests need no cleanup of their own.
 */
import type { LottieOverride, PaletteSlots } from '@kavrix/editor-document'
import { onTestFinished } from 'vitest'

import { canvasPicture, type Picture, pixelAt } from '../../compositor/testing/index.ts'
import { createLottiePlayer, loadLottieAsset, type LottieFrame } from '../index.ts'

/** A player for the length of one test. */
export const play = async (
  source: unknown,
  overrides: LottieOverride[] = [],
  slots: PaletteSlots = {},
) => {
  const player = await createLottiePlayer(await loadLottieAsset(source), overrides, slots)
  onTestFinished(player.destroy)
  // One size gives a square; a test passes a height for other shapes.
  const draw = (frame: LottieFrame, width = 40, height = width): Picture =>
    canvasPicture(width, height, (context) =>
      context.drawImage(player.render(frame, { width, height }), 0, 0),
    )
  return {
    ...player,
    draw,
    // At side 80 this reads the pixel at 40,40.
    centreAt: (frame: LottieFrame, side = 40) => pixelAt(draw(frame, side), side / 2, side / 2),
  }
}

/**
 * Maps 0 and 1 to 0 and 255, to match opaque pixels.
 */
export const bytesOf = (channels: number[]) => channels.map((channel) => channel * 255)

export const recolour = (path: string, paint = '#0f0'): LottieOverride => ({
  kind: 'fill',
  path,
  paint,
})
