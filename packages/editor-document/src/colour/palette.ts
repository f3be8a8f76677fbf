/*
 * Binds palette slots to CSS colour texts and resolves a colour to such a text.
 */
import { idText, z } from '../schema.ts'
import { CssColor, type Color } from './paint.ts'

export const Palette = z.object({
  slots: z.record(z.string().regex(/^[1-7]$/), CssColor),
  presetId: idText.optional(),
})
export type Palette = z.infer<typeof Palette>

export type PaletteSlots = Palette['slots']

export function resolvePaletteColor(color: Color, slots: PaletteSlots = {}): string {
  if (typeof color === 'string') return color
  const bound = slots[color.slot]
  // Without a palette the slots default to an empty record, so every slot reference fails here.
  if (bound === undefined) throw new Error(`Unbound palette slot ${color.slot}`)
  return bound
}
