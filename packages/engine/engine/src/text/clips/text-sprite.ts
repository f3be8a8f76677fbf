/*
 * Turns a text definition into a sprite with its measured box. The block style is converted first
 * and takes the render scale, then each run is converted with that block as its context, and one
 * rich text object receives both. Its local bounds become the bounds of the layout.
 */
import type { PaletteSlots, TextDefinition } from '@kavrix/editor-document'

import type { Edges } from '../backgrounds/index.ts'
import type { TextLayout } from '../raster/index.ts'
import { OpacityStopsTextStyle, RichTextObject } from '../rich-text/index.ts'
import type { BackgroundPoses } from './background-poses.ts'
import { textRenderScale, toRichTextStyle } from './style-conversion.ts'
import type { TextTextures } from './text-clip-request.ts'

/** The caller owns the result and ends it with `destroyTextLayout`. */
export function createTextSprite(
  { value, style: block, runs }: TextDefinition,
  palette: PaletteSlots = {},
  neutralFill = false,
  renderMode: 'char' | 'word' = 'char',
  poses?: BackgroundPoses,
  extraBoxPaddingPx?: Edges,
  textures?: TextTextures,
): TextLayout {
  const style = new OpacityStopsTextStyle(
    toRichTextStyle(block, palette, { role: 'text', poses, extraBoxPaddingPx, textures }),
  )
  style.renderScale = textRenderScale(block)
  // Only the block's own conversion gets the extra box padding; runs share the poses and textures.
  const runOptions = { role: 'run', block, fontSize: block.fontSize, poses, textures } as const
  const styleRuns = runs.map((run) => ({
    ...run,
    style: toRichTextStyle(run.style, palette, runOptions),
  }))
  const sprite = new RichTextObject({ text: value, style, styleRuns, renderMode, neutralFill })
  const { x, y, width, height } = sprite.getLocalBounds()
  return { sprite, bounds: { x, y, width, height } }
}
