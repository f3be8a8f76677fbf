import { isPlainRecord } from '../issues/index.ts'

export type StoredRecord = Record<string, unknown>

export function isFiniteNumber(value: unknown): value is number {
  return Number.isFinite(value)
}

export function isNonEmptyText(value: unknown): value is string {
  return typeof value === 'string' && value !== ''
}

/** The elements of a stored list; what is no list has none. */
export function elementsOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : []
}

/** A member of a stored record; what is no record has none. */
export function memberOf(value: unknown, name: string): unknown {
  return isPlainRecord(value) && Object.hasOwn(value, name) ? value[name] : undefined
}

export function savedValuesEqual(a: unknown, b: unknown): boolean {
  if (a === b) return true
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((element, index) => savedValuesEqual(element, b[index]))
  }
  if (!isPlainRecord(a) || !isPlainRecord(b)) return false
  const names = Object.keys(a)
  return (
    names.length === Object.keys(b).length &&
    names.every((name) => Object.hasOwn(b, name) && savedValuesEqual(a[name], b[name]))
  )
}

/** Every clip of every row with its path; positions count over the lists as they are stored. */
export function storedClipsOf(document: unknown): { clip: StoredRecord; path: string }[] {
  return elementsOf(memberOf(memberOf(document, 'timeline'), 'layers')).flatMap((layer, row) =>
    elementsOf(memberOf(layer, 'clips')).flatMap((clip, index) =>
      isPlainRecord(clip) ? [{ clip, path: `timeline.layers[${row}].clips[${index}]` }] : [],
    ),
  )
}

export function storedMediaOf(document: unknown): readonly unknown[] {
  return elementsOf(memberOf(memberOf(document, 'library'), 'media'))
}
