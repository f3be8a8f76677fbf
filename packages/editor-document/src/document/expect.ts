/*
 * Small checks for parsed JSON that throw the caller's message or hand back the value with a
 * narrower type.
 */
import { MediaKind } from '../items/index.ts'

export function rejectUnknownKeys(
  record: object,
  allowed: readonly string[],
  message: string,
): void {
  if (!Object.keys(record).every((key) => allowed.includes(key))) throw new Error(message)
}

export function expectNonEmptyString(value: unknown, message: string): string {
  if (typeof value !== 'string' || value === '') throw new Error(message)
  return value
}

export function parseEditorMediaKind(value: unknown, referenceId: string): MediaKind {
  const kind = MediaKind.options.find((known) => known === value)
  // The message names the reference by its id, so the id has to be read first.
  if (!kind) throw new Error(`Invalid editor media kind: ${referenceId}`)
  return kind
}
