/*
 * Builds the list of media that the library panel offers. The document's own media come first,
 * without those that serve as backdrops, followed by library items whose url is not among them.
 * Each entry says where it comes from, so that a pick can be handled accordingly.
 */
import {
  allLayers,
  type Composition,
  type MediaKind,
  type MediaReference,
} from '@kavrix/editor-document'

import type { EditorHost, LibraryMedia } from '../../host/index.ts'

export const libraryIdPrefix = 'library:'

export type LibraryPanelEntry =
  | { kind: 'document'; id: string; reference: MediaReference }
  | { kind: 'library'; id: string; media: LibraryMedia }

export function backdropMediaIds(project: Composition): Set<string> {
  // The timeline can have a backdrop just as the clips can, so both are searched. Backdrops
  // without an asset add nothing.
  const items = allLayers(project).flatMap(({ clips }) => clips)
  const backdrops = [project.timeline, ...items].map((owner) =>
    'backdrop' in owner ? owner.backdrop : undefined,
  )
  return new Set(
    backdrops.flatMap((backdrop) => (backdrop && 'assetId' in backdrop ? backdrop.assetId : [])),
  )
}

const urlOf = ({ source }: MediaReference) => (source.type === 'local' ? undefined : source.url)

/** The document's media, then the ready media of the library that it does not hold yet. */
export function libraryPanelEntries(
  { document }: Pick<EditorHost, 'document'>,
  libraryMedia: readonly LibraryMedia[],
  kinds: readonly MediaKind[],
): LibraryPanelEntry[] {
  const backdrops = backdropMediaIds(document.project)
  const own = document.media.filter(({ id, kind }) => !backdrops.has(id) && kinds.includes(kind))
  // Taken after the filter: a backdrop's url is not in this set, so the library's item for it is
  // still offered.
  const urls = new Set(own.flatMap((reference) => urlOf(reference) ?? []))
  const offered = libraryMedia.filter(
    ({ isReady, reference }) =>
      isReady && kinds.includes(reference.kind) && !urls.has(urlOf(reference) ?? ''),
  )
  return [
    ...own.map((reference) => ({ kind: 'document' as const, id: reference.id, reference })),
    ...offered.map((media) => ({
      kind: 'library' as const,
      id: libraryIdPrefix + media.mediaId,
      media,
    })),
  ]
}
