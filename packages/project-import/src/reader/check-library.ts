import {
  DEFAULT_M3U8_RESOLUTION,
  libraryOwner,
  mediaOwner,
  savedValuesEqual,
  storedMediaOf,
} from '../format/index.ts'
import { isFilledText, isRecord, ownValue, type SavedRecord } from '../saved-values.ts'
import type { RecordedClip } from './check-rows.ts'
import { checkSavedOwner } from './check-shape.ts'
import { mediaKindOfType } from './media-kind.ts'
import { type Reading, refuse, refusedSince } from './reading.ts'

/** Which rendition of a stream the older editor chose can be told only from the stored bytes. */
export function checkStreamSelection(reading: Reading, document: SavedRecord): void {
  const resolution = ownValue(document.settings, 'm3u8MaxResolution')
  if (resolution === undefined || savedValuesEqual(DEFAULT_M3U8_RESOLUTION, resolution)) return
  for (const [index, entry] of storedMediaOf(document).entries()) {
    if (!isRecord(entry) || mediaKindOfType(entry.type) !== 'video' || isFilledText(entry.hash))
      continue
    reading.issues.push({
      code: 'unresolved-m3u8-selection',
      path: `library.media[${index}].hash`,
      message: 'Non-default M3U8 source selection requires resolved content-addressed video bytes',
    })
  }
}

export function checkLibrary(reading: Reading, library: unknown): void {
  if (library === undefined) return
  if (!isRecord(library)) return refuse(reading, 'library', 'Expected saved library')
  checkSavedOwner(reading, library, libraryOwner, 'library')
  if (library.media !== undefined && !Array.isArray(library.media)) {
    refuse(reading, 'library.media', 'Expected saved media')
  }
}

export function checkMedia(
  reading: Reading,
  media: readonly unknown[],
  clips: readonly RecordedClip[],
): void {
  const usedIds = new Set(clips.map(({ clip }) => clip.mediaDataId))
  const firstPaths = new Map<string, string>()

  // Nothing tells which of two entries with one id a clip means, so both go.
  const checkId = (id: unknown, path: string) => {
    if (isFilledText(id)) {
      const firstPath = firstPaths.get(id)
      if (firstPath === undefined) return void firstPaths.set(id, path)
      reading.leftOut.push(firstPath)
    }
    refuse(reading, `${path}.id`, 'Invalid or duplicate media ID')
  }

  for (const [index, entry] of media.entries()) {
    const path = `library.media[${index}]`
    const before = reading.issues.length
    checkSavedOwner(reading, entry, mediaOwner, path)
    if (isRecord(entry)) {
      if (entry.type === 'none' && entry.id !== undefined && usedIds.has(entry.id)) {
        reading.issues.push({
          code: 'uninitialized-media',
          path: `${path}.type`,
          message: 'Referenced uninitialized media must not be inferred as video',
          details: { mediaId: String(entry.id) },
        })
      }
      checkId(entry.id, path)
    }
    if (refusedSince(reading, before, [`${path}.customData`])) reading.leftOut.push(path)
  }
}
