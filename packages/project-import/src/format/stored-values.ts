/*
 * Compares saved values by content and lists the clips and media of a stored document. The two
 * listing functions go through the same tolerant readers, `ownValue` and `listOf`, while the
 * comparison calls itself for nested values.
 */
import { isRecord, listOf, ownValue, type SavedRecord } from '../saved-values.ts'

export function savedValuesEqual(a: unknown, b: unknown): boolean {
  // Settles primitives and shared references; `NaN` is not equal to itself here.
  if (a === b) return true
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((element, index) => savedValuesEqual(element, b[index]))
  }
  if (!isRecord(a) || !isRecord(b)) return false
  const names = Object.keys(a)
  // Equal counts plus ownership of each name make the key sets equal, whatever their order.
  // Without `hasOwn`, `{ a: undefined }` and `{ b: undefined }` would compare as equal.
  return (
    names.length === Object.keys(b).length &&
    names.every((name) => Object.hasOwn(b, name) && savedValuesEqual(a[name], b[name]))
  )
}

/** Every clip of every row with its path; positions count over the lists as they are stored. */
export function storedClipsOf(document: unknown): { clip: SavedRecord; path: string }[] {
  // Entries that are not records are dropped after numbering: for `[null, clip]` in the first row
  // the path is `timeline.layers[0].clips[1]`.
  return listOf(ownValue(ownValue(document, 'timeline'), 'layers')).flatMap((layer, row) =>
    listOf(ownValue(layer, 'clips')).flatMap((clip, index) =>
      isRecord(clip) ? [{ clip, path: `timeline.layers[${row}].clips[${index}]` }] : [],
    ),
  )
}

export function storedMediaOf(document: unknown): readonly unknown[] {
  return listOf(ownValue(ownValue(document, 'library'), 'media'))
}
