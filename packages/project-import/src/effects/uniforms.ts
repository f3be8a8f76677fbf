/*
 * Reads a record's saved uniforms by name, and joins the messages of a refusal with semicolons.
 */
import { customDataEntries, type SavedRecord } from '../saved-values.ts'

export function savedUniformsOf(saved: SavedRecord): Map<string, unknown> {
  // A key that comes twice keeps its last value.
  return new Map(customDataEntries(saved.properties))
}

export function refusalOf({ issues }: { issues: readonly { message: string }[] }): string {
  return issues.map(({ message }) => message).join('; ')
}
