/*
 * Turns a stored palette, a list of slot and colour pairs, into a checked one while collecting
 * readable errors. Faulty pairs are skipped one by one, but if the schema refuses the remainder no
 * palette is returned. An absent palette is not an error.
 */
import { Palette } from '@kavrix/editor-document'

import { isRecord } from './loose-json.ts'

const isEntry = (entry: unknown): entry is [slot: number, colour: string] =>
  Array.isArray(entry) &&
  entry.length === 2 &&
  Number.isInteger(entry[0]) &&
  entry[0] >= 1 &&
  entry[0] <= 7 &&
  typeof entry[1] === 'string'

/**
 * Null counts as an object here and becomes the text "null"; only an undefined id gives an empty
 * string.
 */
const presetIdOf = (id: unknown): string =>
  id === undefined ? '' : typeof id === 'object' ? JSON.stringify(id) : String(id)

/** Reads a palette as the older editor stored it. */
export const parsePalette = (serialized: unknown): { palette?: Palette; errors: string[] } => {
  if (serialized === null || serialized === undefined) return { errors: [] }
  if (!isRecord(serialized) || !Array.isArray(serialized.colors)) {
    return { errors: ['Invalid serialized palette'] }
  }
  const errors: string[] = []
  const slots: Record<string, string> = {}
  for (const entry of serialized.colors) {
    if (!isEntry(entry)) errors.push(`Invalid palette entry ${JSON.stringify(entry)}`)
    else if (entry[0] in slots) errors.push(`Duplicate palette slot ${entry[0]}`)
    else slots[entry[0]] = entry[1]
  }
  const presetId = presetIdOf(serialized.id)
  // An empty preset id is left out altogether.
  const result = Palette.safeParse(presetId ? { slots, presetId } : { slots })
  if (result.success) return { palette: result.data, errors }
  const refusals = result.error.issues.map(({ path, message }) => `${path.join('.')}: ${message}`)
  return { errors: [...errors, ...refusals] }
}
