/*
 * Joins the document's media and the project's stored library into one list and provides the
 * actions on it. A document reference is matched to its library item by storage place or content
 * hash, so a medium found in both appears once, under its document id. Items found only in the
 * library get a prefixed id. Insert and remove take ids from this list and use them to decide
 * whether the library, the document or both are involved.
 */
import { mediaFromUrl, type MediaReference } from '@kavrix/editor-document'

import { toGsUrl } from '../../../foundation/api/index.ts'
import { insertMediaAtPlayhead } from '../../commands/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { backdropMediaIds, libraryIdPrefix } from '../../media/library/index.ts'
import { type LibraryMediaItem, useProjectMediaLibrary } from './project-media-library.ts'

/** Documents name stored media by their storage path, the library by their address. */
const placeOf = (url: string): string => toGsUrl(url) ?? url

function libraryLookupOf(items: readonly LibraryMediaItem[]) {
  const byPlace = new Map(items.map((item) => [placeOf(item.url), item]))
  const byHash = new Map(items.map((item) => [item.contentHash, item]))
  return ({ source }: MediaReference): LibraryMediaItem | undefined => {
    // A local source is not matched even when its hash equals that of a library item, so both are
    // listed.
    if (source.type === 'local') return undefined
    const placed = source.url ? byPlace.get(placeOf(source.url)) : undefined
    return placed ?? (source.type === 'media-storage' ? byHash.get(source.contentHash) : undefined)
  }
}

const previewOf = (item: LibraryMediaItem) => ({ type: 'url', url: item.previewUrl }) as const

export type MediaReferences = ReturnType<typeof useMediaReferences>

/** The document's media and the rest of the project's library as one list. */
export function useMediaReferences(host: EditorHost) {
  const library = useProjectMediaLibrary(host.storageProjectId)
  const itemOf = libraryLookupOf(library.items)
  const backdrops = backdropMediaIds(host.project)
  // Backdrops are hidden from the list, yet the next line looks at the whole document, so the
  // library's copy of a backdrop is not offered as if it were unused.
  const own = host.document.media.filter(({ id }) => !backdrops.has(id))
  const used = new Set(host.document.media.map(itemOf))
  const offered = new Map(
    library.items
      .filter((item) => !used.has(item))
      .map((item) => [libraryIdPrefix + item.mediaId, item]),
  )
  const documentReference = (id: string) => own.find((reference) => reference.id === id)

  /** For display only: their sources may be addresses that expire. */
  const references: MediaReference[] = [
    ...own.map((reference) => {
      // Replaces the source in a copy for display; the document's own reference stays as it is.
      const item = itemOf(reference)
      return item ? { ...reference, source: previewOf(item) } : reference
    }),
    ...[...offered].map(([id, item]) => ({
      id,
      kind: item.kind,
      name: item.name,
      source: previewOf(item),
    })),
  ]

  // A library item is imported into the document first, from its stored address and not from the
  // preview, and the new id is then placed. A document medium is placed directly. An id found in
  // neither does nothing.
  async function insert(id: string): Promise<void> {
    const item = offered.get(id)
    const assetId = item
      ? await host.media.import(mediaFromUrl(item.url, item.kind, item.name))
      : documentReference(id)?.id
    if (assetId !== undefined) insertMediaAtPlayhead(host, assetId)
  }

  async function remove(id: string): Promise<void> {
    const reference = documentReference(id)
    const item = reference ? itemOf(reference) : offered.get(id)
    // The library goes first and is awaited. If that fails, the error leaves this function before
    // the document is touched, so the medium and its clips remain.
    if (item) await library.remove(item.mediaId)
    if (reference) host.media.remove(id)
  }

  return { references, documentReference, insert, remove }
}
