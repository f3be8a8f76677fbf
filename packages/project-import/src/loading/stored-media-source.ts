/*
 * Decides where a saved medium is loaded from: its content hash first, then an address, then data
 * saved inline. A record with none of these throws.
 */
import type { MediaKind, MediaSource } from '@kavrix/editor-document'

import { isFilledText, type SavedRecord } from '../saved-values.ts'

/** A saved medium may also stand inline, which no source of the editor's document does. */
export type ImportMediaSource =
  | MediaSource
  | { type: 'inline'; data: unknown; mimeType: 'application/json' }

export type MediaRequest = { id: string; kind: MediaKind; source: ImportMediaSource; name?: string }

export function storedMediaSource(
  { hash, permanentUrl, url, data }: SavedRecord,
  id: string,
): ImportMediaSource {
  if (isFilledText(hash)) {
    // Only the permanent address accompanies a hash; a plain `url` is dropped.
    return {
      type: 'media-storage',
      contentHash: hash,
      ...(isFilledText(permanentUrl) && { url: permanentUrl }),
    }
  }
  const address = [permanentUrl, url].find(isFilledText)
  if (address) return { type: 'url', url: address }
  // A `data` of null still counts as inline.
  if (data !== undefined) return { type: 'inline', data, mimeType: 'application/json' }
  throw new Error(`Saved media ${id} has no source`)
}
