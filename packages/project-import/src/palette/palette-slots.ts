import { Palette } from '@kavrix/editor-document'

import { recordOrEmpty } from '../saved-values.ts'
import { validated } from '../text/index.ts'

const SLOT_COUNT = 7

/** The colours of a saved palette by slot, in their saved order. Throws on a malformed one. */
export function parsePaletteSlots(palette: unknown): Map<number, string> | undefined {
  if (palette === undefined || palette === null) return undefined
  const { colors } = recordOrEmpty(palette)
  if (!Array.isArray(colors)) throw new Error('Expected serialized palette colors')
  const slots = new Map<number, string>()
  for (const entry of colors) {
    if (!isSlotEntry(entry) || slots.has(entry[0]))
      throw new Error('Invalid or duplicate palette slot')
    slots.set(...entry)
  }
  return slots
}

/**
 * The slots that colours may refer to. Throws also where the document refuses the palette, since a
 * reference into it would name no colour.
 */
export function boundPaletteSlots(palette: unknown): Map<number, string> | undefined {
  const slots = parsePaletteSlots(palette)
  if (slots) validated(Palette, { slots: Object.fromEntries(slots) })
  return slots
}

function isSlotEntry(entry: unknown): entry is [slot: number, color: string] {
  if (!Array.isArray(entry) || entry.length !== 2) return false
  const [slot, color] = entry
  return Number.isInteger(slot) && slot >= 1 && slot <= SLOT_COUNT && typeof color === 'string'
}
