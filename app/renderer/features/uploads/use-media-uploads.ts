/*
 * Ties an upload queue to React and carries each item's state on past the upload. The queue is
 * read as an external store, and for items that reached 'uploaded' a query follows the media
 * record, which decides whether they show as processing, ready or failed. Those later states exist
 * only in the items returned here, not in the queue. That is why retry looks at the merged items
 * to choose between transcoding again and uploading again.
 */
import { useQueries, useQueryClient } from '@tanstack/react-query'
import { useMemo, useSyncExternalStore } from 'react'

import { type MediaRecord, useDomain } from '../../foundation/api/index.ts'
import { useDesktopApp } from '../../foundation/desktop-app/index.ts'
import { mediaQueryKey } from '../../foundation/live-events/index.ts'
import { useDisposable } from '../../shell/use-disposable.ts'
import { fileOfRecord } from './files/file-of-record.ts'
import { mediaQueryOptions, useRetryTranscoding } from './media-record-query.ts'
import {
  createMediaUploadQueue,
  type MediaUploadQueue,
  type MediaUploadQueueOptions,
} from './queue/media-upload-queue.ts'
import type { PendingUploadRecord } from './queue/pending-upload-store.ts'
import type { UploadItem, UploadState } from './queue/upload-item.ts'

export type MediaUploads = Pick<
  MediaUploadQueue,
  'enqueue' | 'cancel' | 'retry' | 'pendingUploads'
> & {
  items: readonly UploadItem[]
  /** Null when the file cannot be opened again and has to be chosen anew. */
  resume: (record: PendingUploadRecord) => Promise<UploadItem | null>
}

/**
 * Queries without data yet are left out. As a function outside the hook it keeps one identity, so
 * combine does not have to run again on every render.
 */
const loadedRecordsOf = (queries: { data?: MediaRecord }[]): MediaRecord[] =>
  queries.flatMap(({ data }) => data ?? [])

/** A queue for the life of the screen; the options of its first render hold. */
export function useMediaUploads(
  options: Omit<MediaUploadQueueOptions, 'media' | 'onUploaded'> = {},
): MediaUploads {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const desktopApp = useDesktopApp()
  const { mutate: retryTranscoding } = useRetryTranscoding()
  const queue = useDisposable(() =>
    createMediaUploadQueue({
      ...options,
      media: domain.getMediaContext(),
      // A live event may have brought a newer record already, so this one is asked for once more.
      onUploaded: (media) => {
        const queryKey = mediaQueryKey(media.mediaId)
        cache.setQueryData(queryKey, media)
        // A playable record has reached its last state here, so it is not fetched again. exact
        // limits the refetch to this one media.
        if (!media.playable) void cache.invalidateQueries({ queryKey, exact: true })
      },
    }),
  )
  const queued = useSyncExternalStore(queue.subscribe, queue.getItems)
  // The set merges items that share a media id, as when the same file was added twice, so no two
  // queries have the same key.
  const uploadedIds = new Set(queued.filter(isUploaded).map(({ mediaId }) => mediaId!))
  const records = useQueries({
    queries: [...uploadedIds].map((mediaId) => mediaQueryOptions(domain, mediaId)),
    combine: loadedRecordsOf,
  })

  return useMemo(() => {
    const items = queued.map((item) => {
      // This is false for an item still in the queue's care and undefined while its record is
      // loading. In both cases the item is passed on as the queue has it.
      const record = isUploaded(item) && records.find(({ mediaId }) => mediaId === item.mediaId)
      return record ? { ...item, state: stateAfterUploadOf(record) } : item
    })
    return {
      items,
      enqueue: queue.enqueue,
      cancel: queue.cancel,
      pendingUploads: queue.pendingUploads,
      retry(itemId) {
        // An unknown id falls back to an empty object, so it goes to the queue like a failed
        // upload.
        const { state, mediaId } = items.find(({ id }) => id === itemId) ?? {}
        const hasTranscodingFailed = state?.status === 'failed' && state.stage === 'transcoding'
        if (hasTranscodingFailed && mediaId) retryTranscoding(mediaId)
        else queue.retry(itemId)
      },
      async resume(record) {
        const file = await fileOfRecord(record, desktopApp)
        // A null file is passed straight through as the answer, and nothing is enqueued. Otherwise
        // the one file given yields the first item.
        return file && queue.enqueue([{ file, handle: record.handle }])[0]!
      },
    }
  }, [queue, queued, records, retryTranscoding, desktopApp])
}

const isUploaded = ({ state }: UploadItem): boolean => state.status === 'uploaded'

/**
 * The order matters: a playable record is ready whatever its transcoding says. Missing transcoding
 * counts as processing, and only 'FAILED' ends in a failure.
 */
function stateAfterUploadOf({ playable, transcoding }: MediaRecord): UploadState {
  if (playable) return { status: 'ready' }
  if (transcoding?.status !== 'FAILED') return { status: 'processing' }
  return {
    status: 'failed',
    code: transcoding.reason ?? 'transcoding_failed',
    stage: 'transcoding',
  }
}
