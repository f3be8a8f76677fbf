/*
 * Reads a saved palette into a map from slot to colour, and refuses it whole if one entry is bad.
 */
import { recordOrEmpty } from '../saved-values.ts'

const SLOT_COUNT = 7

/** The colours of a saved palette by slot, in their saved order. Throws on a malformed one. */
export function parsePaletteSlots(palette: unknown): Map<number, string> | undefined {
  // No palette gives undefined, whereas an empty colour list gives an empty map.
  if (palette === undefined || palette === null) return undefined
  const { colors } = recordOrEmpty(palette)
  if (!Array.isArray(colors)) throw new Error('Expected serialized palette colors')
  const slots = new Map<number, string>()
  for (const entry of colors) {
    // Checked here because Map.set would silently overwrite an earlier colour of the slot.
    if (!isSlotEntry(entry) || slots.has(entry[0]))
      throw new Error('Invalid or duplicate palette slot')
    slots.set(...entry)
  }
  return slots
}

function isSlotEntry(entry: unknown): entry is [slot: number, color: string] {
  if (!Array.isArray(entry) || entry.length !== 2) return false
  const [slot, color] = entry
  return Number.isInteger(slot) && slot >= 1 && slot <= SLOT_COUNT && typeof color === 'string'
}
