import { onTestFinished } from 'vitest'

import { loadTestFonts } from '../../../testing/test-fonts.ts'
import { clearRichTextMeasureCaches } from '../metrics/em-extents.ts'
import { RichTextObject, type RichTextObjectOptions } from '../object/rich-text-object.ts'
import type { RichTextStyleOptions } from '../style/rich-text-style.ts'

export async function loadTestFamilies(...families: string[]): Promise<void> {
  await loadTestFonts(...families)
  clearRichTextMeasureCaches()
}

/** White Poppins of 40 pixels unless the style says otherwise; lives as long as the test. */
export function createTestText(
  text: string,
  style: RichTextStyleOptions = {},
  options: Partial<RichTextObjectOptions> = {},
): RichTextObject {
  const sprite = new RichTextObject({
    text,
    style: { fontFamily: 'Poppins', fontSize: 40, fill: '#ffffff', ...style },
    ...options,
  })
  onTestFinished(() => sprite.destroy({ children: true }))
  return sprite
}

/** Brings twins and world transforms up to date, with the text's own space as the world. */
export function updateText(sprite: RichTextObject): void {
  sprite.position.copyFrom(sprite.pivot)
  const parent = sprite.enableTempParent()
  sprite.updateTransform()
  sprite.disableTempParent(parent)
}
