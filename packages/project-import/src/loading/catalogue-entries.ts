/*
 * Gathers the entries from which media can be made into one map by ID: first the saved library,
 * then entries derived from frame and Lottie clips. A document without its basic parts throws,
 * while a single bad entry is only reported and the rest are still read. An entry with an ID but a
 * fault stays in the map and its ID is also put into `badIds`, so both have to be consulted.
 */
import { parseInlineLottie } from '@kavrix/engine/lottie-document'

import { convertFrameClip } from '../conversion/index.ts'
import { storedClipsOf } from '../format/index.ts'
import { invalidStored, type ReportIssue } from '../issues/index.ts'
import { expectSavedRecord, isFilledText, isRecord, type SavedRecord } from '../saved-values.ts'

export type CatalogueEntry = { entry: SavedRecord; path: string }

export type CatalogueEntries = {
  byId: Map<string, CatalogueEntry>
  /** Ids whose entry was reported, and from which no medium is made. */
  badIds: Set<string>
}

/** The saved library, followed by the media that frames and Lottie clips carry themselves. */
export function readCatalogueEntries(document: unknown, report: ReportIssue): CatalogueEntries {
  const { library, timeline } = expectSavedRecord(document, 'project document')
  const { media } = expectSavedRecord(library, 'media library')
  if (!Array.isArray(media)) throw new Error('Missing saved media catalogue')
  expectSavedRecord(timeline, 'timeline')

  // Clips that carry no medium yield undefined, which the empty list drops.
  const carried = storedClipsOf(document).flatMap(({ clip }) => carriedEntryOf(clip) ?? [])
  const byId = new Map<string, CatalogueEntry>()
  const badIds = new Set<string>()
  for (const [index, entry] of [...media, ...carried].entries()) {
    const path = `library.media[${index}]`
    if (!isRecord(entry)) {
      report(invalidStored(path, `Expected saved media catalogue entry ${index}`))
    } else if (!isFilledText(entry.id)) {
      report(invalidStored(path, 'Missing saved media ID'))
    } else {
      const { id } = entry
      const fault = byId.has(id) ? `Duplicate saved media ID ${id}` : faultOf(entry)
      if (fault) {
        report(invalidStored(path, fault))
        badIds.add(id)
      }
      // Set even after a fault, so that a further entry with this ID counts as a duplicate. With
      // three library entries, index 3 is the first carried one and gets a path by ID, as it has
      // no stored index.
      byId.set(id, { entry, path: index < media.length ? path : pathOfUnsavedMedia(id) })
    }
  }
  return { byId, badIds }
}

export function pathOfUnsavedMedia(id: string): string {
  return `library.media.${id}`
}

function faultOf(entry: SavedRecord): string | undefined {
  if (typeof entry.type !== 'string') return 'Expected saved media type string'
  // An absent field is fine, an empty or non-text one is not; the first such field is named.
  const field = ['hash', 'permanentUrl', 'url'].find(
    (name) => entry[name] !== undefined && !isFilledText(entry[name]),
  )
  return field && `Invalid saved media ${field}`
}

/** The conversion has already reported a clip that fails here; it must not cost the others. */
function carriedEntryOf(clip: SavedRecord): SavedRecord | undefined {
  if (clip.type === 'FrameClip') {
    const frame = attempt(() => convertFrameClip(clip, 1, 1))
    return frame && { id: `frame:${clip.id}`, type: frame.kind, url: frame.mediaUrl }
  }
  if (clip.type !== 'CustomLottieClip' && clip.type !== 'lottie') return undefined
  const { dataUrl } = clip
  // Data that does not parse leaves the URL in the entry instead.
  const data = typeof dataUrl === 'string' ? attempt(() => parseInlineLottie(dataUrl)) : undefined
  return {
    id: `lottie:${clip.id}`,
    type: 'lottie',
    ...(data === undefined ? { url: dataUrl } : { data }),
  }
}

function attempt<Value>(make: () => Value): Value | undefined {
  try {
    return make()
  } catch {
    return undefined
  }
}
