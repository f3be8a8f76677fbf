import type { LegacyProjectDocument } from './format/index.ts'
import { isRecord, type SavedRecord } from './saved-values.ts'

/** A document with new values for some fields of some clips; all else is shared with the given one. */
export function withClipFields(
  document: LegacyProjectDocument,
  changes: ReadonlyMap<unknown, SavedRecord>,
): LegacyProjectDocument {
  const { timeline } = document
  if (!timeline || changes.size === 0) return document
  const layers = timeline.layers.map((layer) => {
    if (!isRecord(layer) || !Array.isArray(layer.clips)) return layer
    const clips = layer.clips.map((clip) =>
      changes.has(clip) ? { ...clip, ...changes.get(clip) } : clip,
    )
    return { ...layer, clips }
  })
  return { ...document, timeline: { ...timeline, layers } }
}
