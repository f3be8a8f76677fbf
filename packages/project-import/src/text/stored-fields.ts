/*
 * Lists the record's own keys that the known set lacks.
 */
import type { SavedRecord } from '../saved-values.ts'

export function fieldsOutside(known: ReadonlySet<string>, record: SavedRecord): string[] {
  return Object.keys(record).filter((field) => !known.has(field))
}
