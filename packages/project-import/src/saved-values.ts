import { secondsToTicks, type Tick } from '@kavrix/editor-document'

export type SavedRecord = Record<string, unknown>

/** A saved value is malformed; the step that catches it decides what that costs. */
export class ImportReadError extends Error {
  override readonly name = 'ImportReadError'
}

export function isRecord(value: unknown): value is SavedRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

export function isFiniteNumber(value: unknown): value is number {
  return Number.isFinite(value)
}

export function isFilledText(value: unknown): value is string {
  return typeof value === 'string' && value !== ''
}

export function listOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : []
}

export function recordsOf(value: unknown): SavedRecord[] {
  return listOf(value).filter(isRecord)
}

export function expectSavedRecord(value: unknown, what: string): SavedRecord {
  if (!isRecord(value)) throw new ImportReadError(`Expected saved ${what}`)
  return value
}

export function expectSavedNumber(value: unknown, what: string): number {
  if (!isFiniteNumber(value)) throw new ImportReadError(`Invalid ${what}`)
  return value
}

export function toTicks(seconds: number, allowNegative = false): Tick {
  const ticks = secondsToTicks(seconds)
  if (!Number.isSafeInteger(ticks) || (ticks < 0 && !allowNegative)) {
    throw new ImportReadError('Invalid timeline/source time')
  }
  // Rounding a tiny negative time gives minus zero.
  return ticks + 0
}

export function isCustomDataEntry(value: unknown): value is [string, unknown] {
  return Array.isArray(value) && value.length === 2 && typeof value[0] === 'string'
}

/** The pairs of a custom-data list, or of any other map saved as a list with text keys. */
export function customDataEntries(customData: unknown): [string, unknown][] {
  return listOf(customData).filter(isCustomDataEntry)
}

export function customDataValue(owner: SavedRecord, key: string): unknown {
  for (const entry of listOf(owner.customData)) {
    if (isCustomDataEntry(entry) && entry[0] === key) return entry[1]
  }
  return undefined
}

/** Saved names are data: "constructor" names nothing unless the record itself holds it. */
export function ownValue(record: unknown, key: unknown): unknown {
  return isRecord(record) && typeof key === 'string' && Object.hasOwn(record, key)
    ? record[key]
    : undefined
}

export function recordOrEmpty(value: unknown): SavedRecord {
  return isRecord(value) ? value : {}
}

export function numberOr(value: unknown, otherwise: number): number {
  return isFiniteNumber(value) ? value : otherwise
}

export function lowerCaseOr(value: unknown, otherwise: string): string {
  return typeof value === 'string' ? value.toLowerCase() : otherwise
}
