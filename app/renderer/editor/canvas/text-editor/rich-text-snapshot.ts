import type { PaletteSlots, TextDefinition } from '@kavrix/editor-document'
import { createTextSprite, destroyTextLayout, type RichTextStyleOptions } from '@kavrix/engine/text'

export type SnapshotStyle = RichTextStyleOptions

/** A text as the renderer resolves it. Lengths outside the styles are pixels of the project. */
export type RichTextSnapshot = {
  style: SnapshotStyle & { renderScale: number }
  runs: { start: number; end: number; style: SnapshotStyle }[]
  linePitchPx: number
  /** From the top of the text's own box. */
  baselinePx: number
  width: number
  height: number
}

export function richTextSnapshot(
  definition: TextDefinition,
  palette?: PaletteSlots,
): RichTextSnapshot {
  const layout = createTextSprite(definition, palette, false, definition.renderMode)
  try {
    const { sprite, bounds } = layout
    return {
      style: { ...sprite.style.serialize(), renderScale: sprite.style.renderScale },
      runs: (sprite.styleRuns ?? []).map((run) => ({ ...run, style: { ...run.style } })),
      linePitchPx: sprite.linePitchPx,
      baselinePx: sprite.firstLineBaselinePx - bounds.y,
      width: bounds.width,
      height: bounds.height,
    }
  } finally {
    destroyTextLayout(layout)
  }
}
