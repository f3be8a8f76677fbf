/*
 * Reads a project's media library, one cached query for each kind, and flattens the pages into a
 * single list of items. Removing detaches the media at the service and then edits the cached
 * pages, so the lists change without being fetched again.
 */
import { type InfiniteData, useInfiniteQuery, useQueryClient } from '@tanstack/react-query'

import {
  type MediaLibraryPage,
  type MediaRecord,
  useDomain,
} from '../../../foundation/api/index.ts'
import { mediaLibraryQueryKey } from '../../../foundation/live-events/index.ts'
import type { UploadKind } from '../../intake/index.ts'

const MEDIA_KINDS = { VIDEO: 'video', IMAGE: 'image', GIF: 'gif', AUDIO: 'audio' } as const

export type LibraryMediaItem = {
  mediaId: string
  kind: UploadKind
  name: string
  url: string
  previewUrl: string
  contentHash: string | null
}

/**
 * Gives a list of one or none, so that `flatMap` drops records that cannot be played or have no
 * URL.
 */
function itemsOf(media: MediaRecord, kind: UploadKind): LibraryMediaItem[] {
  const { mediaId, url, contentHash } = media
  if (!media.playable || !url) return []
  // Empty names count as missing: with name '' and file name 'a.mp4' the item is called 'a.mp4',
  // and the id is the last resort.
  const name = media.name || media.fileName || mediaId
  return [{ mediaId, kind, name, url, contentHash, previewUrl: media.playback?.url ?? url }]
}

function useLibraryItems(projectId: string, contentKind: keyof typeof MEDIA_KINDS) {
  const { domain } = useDomain()
  const { data } = useInfiniteQuery({
    queryKey: [...mediaLibraryQueryKey, projectId, contentKind, ''],
    queryFn: ({ pageParam: cursor }) =>
      domain.getMediaContext().listLibrary({ projectId, contentKind, cursor }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: ({ nextCursor }) => nextCursor,
  })
  // The list is empty until the first page has arrived.
  const media = data?.pages.flatMap((page) => page.media) ?? []
  return media.flatMap((record) => itemsOf(record, MEDIA_KINDS[contentKind]))
}

/** What the service holds for a project, whether its document uses it or not. */
export function useProjectMediaLibrary(projectId: string) {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const items = [
    ...useLibraryItems(projectId, 'VIDEO'),
    ...useLibraryItems(projectId, 'IMAGE'),
    ...useLibraryItems(projectId, 'GIF'),
    ...useLibraryItems(projectId, 'AUDIO'),
  ]

  async function remove(mediaId: string): Promise<void> {
    // Comes first and is awaited: if it fails, the error reaches the caller and the cached lists
    // stay as they were.
    await domain.getMediaContext().detach(mediaId, projectId)
    const without = (page: MediaLibraryPage) => ({
      ...page,
      media: page.media.filter((media) => media.mediaId !== mediaId),
    })
    // The shorter key is a prefix of the query keys of all four kinds, so one call covers them. A
    // query without data yet is left alone.
    cache.setQueriesData<InfiniteData<MediaLibraryPage>>(
      { queryKey: [...mediaLibraryQueryKey, projectId] },
      (library) => library && { ...library, pages: library.pages.map(without) },
    )
  }

  return { items, remove }
}
