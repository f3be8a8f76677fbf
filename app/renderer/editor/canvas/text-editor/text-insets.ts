import type { TextClip } from '@kavrix/editor-document'

import type { RotatedBox } from '../geometry/index.ts'
import type { RichTextSnapshot } from './rich-text-snapshot.ts'
import { fontSizeOf, styleOfRun } from './text-css.ts'

const ITALIC_OVERHANG_EM = 0.08
const SHARE_LEFT = { left: 0, center: 0.5, justify: 0.5, right: 1 }
const SHARE_ABOVE = { top: 0, center: 0.5, bottom: 1 }

/** Where the glyphs stand in a text's box, in the text's own pixels. */
export function textInsetsOf(
  { sizing, text }: TextClip,
  snapshot: RichTextSnapshot,
  box: RotatedBox,
) {
  const { style, runs } = snapshot
  const { renderScale, boxPadding: [, right, , left] = [0, 0, 0, 0] } = style
  // Runs are drawn with their own strokes and shadows, never with the block's.
  const drawn = runs.length > 0 ? runs.map((run) => styleOfRun(style, run.style)) : [style]
  const inks = drawn.map(
    ({ strokeThickness = 0, dropShadow, dropShadowDistance = 0, dropShadowBlur = 0 }) =>
      Math.max(
        strokeThickness / 2,
        dropShadow ? dropShadowDistance / 2 + dropShadowBlur * 0.15 : 0,
      ),
  )
  const overhang = style.fontStyle === 'italic' ? ITALIC_OVERHANG_EM * fontSizeOf(style) : 0
  const reach = Math.max(...inks) + overhang
  // A box of its own may be larger than the text, which then stands where it is aligned.
  const isBounded = sizing.mode === 'bounds'
  const spareWidth = isBounded ? Math.max(0, box.width - snapshot.width) : 0
  const spareHeight = isBounded ? Math.max(0, box.height - snapshot.height) : 0
  const shareLeft = SHARE_LEFT[text.style.align ?? 'left']
  return {
    left: (left + reach) * renderScale + spareWidth * shareLeft,
    right: (right + reach) * renderScale + spareWidth * (1 - shareLeft),
    baseline:
      snapshot.baselinePx + spareHeight * SHARE_ABOVE[text.style.verticalAnchor ?? 'center'],
  }
}
