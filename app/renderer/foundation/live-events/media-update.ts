/*
 * Carries a media event into the cached media record, the cached library lists and the progress of
 * an import. Known fields are merged at once so the screen follows without waiting, and the single
 * record is then fetched again. Library lists are patched where they already show the item and
 * fetched only when a ready item may newly belong to them.
 */
import type { InfiniteData, QueryClient, QueryKey } from '@tanstack/react-query'

import type { MediaLibraryPage, MediaRecord, UserEventBody } from '../api/index.ts'
import { mediaLibraryQueryKey, mediaQueryKey, socialImportProgressQueryKey } from './query-keys.ts'

export type ImportProgress = {
  importId: string | null
  status: string
  percent: number
  code: string | null
  /** Milliseconds since the epoch when the page applied the event. */
  eventAt: number
  posterUrl: string | null
}

type MediaUpdate = UserEventBody<'media.updated'>
type Library = InfiniteData<MediaLibraryPage>

export function applyMediaUpdate(cache: QueryClient, update: MediaUpdate): void {
  const queryKey = mediaQueryKey(update.mediaId)
  if (update.status === 'DELETED') {
    cache.removeQueries({ queryKey, exact: true })
  } else {
    // Without a cached record the updater returns undefined, which leaves the cache untouched; an
    // event alone is not a full record.
    cache.setQueryData<MediaRecord>(queryKey, (media) => media && updatedMedia(media, update))
    void cache.invalidateQueries({ queryKey, exact: true })
  }
  for (const [key, library] of cache.getQueriesData<Library>({ queryKey: mediaLibraryQueryKey })) {
    if (library) applyToLibrary(cache, key, library, update)
  }
}

export function applyImportProgress(cache: QueryClient, update: MediaUpdate): void {
  // Media events without import details leave the stored progress as it is.
  const progress = update.import
  if (!progress) return
  cache.setQueryData<ImportProgress>(socialImportProgressQueryKey(update.mediaId), (previous) => ({
    importId: progress.importId ?? previous?.importId ?? null,
    status: progress.status,
    percent: monotonicImportPercent(previous, progress.status, progress.percent ?? 0),
    code: progress.code ?? null,
    eventAt: Date.now(),
    posterUrl: update.posterUrl ?? previous?.posterUrl ?? null,
  }))
}

/** Progress of one phase never runs backwards on the screen. */
function monotonicImportPercent(
  previous: ImportProgress | undefined,
  status: string,
  percent: number,
): number {
  // Within one status, 40 followed by 35 stays 40. A new status starts from its own number, even a
  // lower one.
  return previous?.status === status ? Math.max(previous.percent, percent) : percent
}

function applyToLibrary(
  cache: QueryClient,
  queryKey: QueryKey,
  library: Library,
  update: MediaUpdate,
): void {
  const [, , projectId, kind] = queryKey
  // Has three outcomes: true, false, or undefined when the event names no projects. Only a
  // definite false removes the item from a list.
  const isOfProject = update.projectIds?.includes(String(projectId))
  const isListed = library.pages.some((page) =>
    page.media.some((media) => media.mediaId === update.mediaId),
  )
  if (isListed) {
    const isGone = update.status === 'DELETED' || isOfProject === false
    cache.setQueryData<Library>(queryKey, {
      ...library,
      pages: library.pages.map((page) => pageAfter(page, update, isGone)),
    })
  } else if (update.status === 'READY' && isOfProject && update.contentKind === kind) {
    // The event does not tell where the item belongs among the pages or whether it fits the search
    // text, so the service decides. A fetch already running is kept.
    void cache.invalidateQueries({ queryKey, exact: true }, { cancelRefetch: false })
  }
}

function pageAfter(page: MediaLibraryPage, update: MediaUpdate, isGone: boolean): MediaLibraryPage {
  const isUpdated = (media: MediaRecord) => media.mediaId === update.mediaId
  // Returning the same page object keeps its identity for pages the event does not touch.
  if (!page.media.some(isUpdated)) return page
  const media = isGone
    ? page.media.filter((entry) => !isUpdated(entry))
    : page.media.map((entry) => (isUpdated(entry) ? updatedMedia(entry, update) : entry))
  return { ...page, media }
}

/** An event leaves out what it does not know, which says nothing about the media. */
function updatedMedia(media: MediaRecord, update: MediaUpdate): MediaRecord {
  // Dropping null and undefined keeps an earlier URL or name from being erased. False, 0 and empty
  // strings are real values and do overwrite.
  const known = Object.entries(update).filter(
    ([field, value]) => field !== 'projectIds' && value !== null && value !== undefined,
  )
  return { ...media, ...Object.fromEntries(known) }
}
