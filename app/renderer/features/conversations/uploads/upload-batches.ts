/*
 * Groups uploads into batches and posts their media through the given `post`. `add` queues a
 * batch; `postNext` gets the current upload items and posts one message at most per call, so it
 * has to be called again as items or batches change. Each change puts a new list in place of the
 * old one and tells the listeners, so `list` returns the same array until then.
 */
import { reportError } from '../../../foundation/error-reporting/index.ts'
import type { AttachmentTrace, TracedUpload } from '../../attachments/index.ts'
import type { UploadItem } from '../../uploads/index.ts'
import type { MediaMessage } from '../media-messages.ts'
import { newClientMessageId } from '../turns/outgoing-message.ts'
import { isUploadFailed, isUploadInFlight, itemsOf } from './upload-status.ts'

/** Uploads that become one media message. */
export type UploadBatch = {
  id: string
  conversationId: string
  /** Of its first post. */
  clientMessageId: string
  itemIds: string[]
  /** By item. */
  traces: ReadonlyMap<string, AttachmentTrace>
  /** Those that are posted already. */
  mediaIds: string[]
  status: 'waiting' | 'posted' | 'failed'
  shouldReply: boolean
}

/**
 * An item that has left the queue drops out here, while a failed one without a media id still
 * counts as unposted.
 */
export function unpostedItemsOf(batch: UploadBatch, items: readonly UploadItem[]): UploadItem[] {
  return itemsOf(batch.itemIds, items).filter(
    ({ mediaId }) => mediaId === null || !batch.mediaIds.includes(mediaId),
  )
}

/** File names by media id; null while an item has neither an id nor failed. */
function newMediaOf(batch: UploadBatch, items: readonly UploadItem[]): Map<string, string> | null {
  const unposted = unpostedItemsOf(batch, items)
  // One file still without an id holds back the whole batch, but a failed one does not: `A` beside
  // a failed file gives a map of `A` alone.
  if (unposted.some((item) => item.mediaId === null && !isUploadFailed(item))) return null
  return new Map(
    unposted.flatMap(({ mediaId, file }) =>
      mediaId === null ? [] : [[mediaId, file.name] as const],
    ),
  )
}

export function isBatchSettled(batch: UploadBatch, items: readonly UploadItem[]): boolean {
  // Nothing left to post also settles a batch, as when its files have all failed or been removed.
  // A null map means that files are still awaited, and its undefined size is not 0.
  return batch.status === 'posted' || newMediaOf(batch, items)?.size === 0
}

export function transferringItems(
  batches: readonly UploadBatch[],
  resourceItemIds: readonly string[],
  items: readonly UploadItem[],
): UploadItem[] {
  const ids = new Set([...batches.flatMap(({ itemIds }) => itemIds), ...resourceItemIds])
  return items.filter((item) => ids.has(item.id) && isUploadInFlight(item))
}

function mediaMessageOf(batch: UploadBatch, media: Map<string, string>): MediaMessage {
  // Judged by what has been posted, not by the status, so a retry after a failed first post keeps
  // the client id and may still ask for a reply.
  const isFirst = batch.mediaIds.length === 0
  return {
    conversationId: batch.conversationId,
    clientMessageId: isFirst ? batch.clientMessageId : newClientMessageId(),
    mediaIds: [...media.keys()],
    fileNames: Object.fromEntries(media),
    shouldReply: isFirst && batch.shouldReply,
  }
}

/** Posts batches one at a time, in the order in which they were made. */
export function createUploadBatches(post: (message: MediaMessage) => Promise<void>) {
  const listeners = new Set<() => void>()
  // Batches whose post is under way. Their `status` does not show it, so `postNext` has to look
  // here.
  const posting = new Set<string>()
  let batches: readonly UploadBatch[] = []

  function publish(next: readonly UploadBatch[]): void {
    batches = next
    for (const listener of listeners) listener()
  }

  const change = (id: string, fields: Partial<UploadBatch>) =>
    publish(batches.map((batch) => (batch.id === id ? { ...batch, ...fields } : batch)))

  async function postBatch(batch: UploadBatch, message: MediaMessage): Promise<void> {
    posting.add(batch.id)
    // A rejection becomes a status, so the batch is released below in either case.
    const outcome = await post(message).then(
      () => ({ status: 'posted' as const, mediaIds: [...batch.mediaIds, ...message.mediaIds] }),
      (error: unknown) => {
        reportError({ error, tags: { assistant: 'media-message' } })
        return { status: 'failed' as const }
      },
    )
    // Released before the change is published, because listeners run at once and may call
    // `postNext`, which would stop at this batch.
    posting.delete(batch.id)
    change(batch.id, outcome)
  }

  return {
    list: () => batches,
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    add(
      conversationId: string,
      uploads: readonly TracedUpload[],
      { shouldReply }: { shouldReply: boolean },
    ): void {
      if (uploads.length === 0) return
      const batch: UploadBatch = {
        id: crypto.randomUUID(),
        conversationId,
        clientMessageId: newClientMessageId(),
        itemIds: uploads.map(({ id }) => id),
        traces: new Map(uploads.flatMap(({ id, trace }) => (trace ? [[id, trace]] : []))),
        mediaIds: [],
        status: 'waiting',
        shouldReply,
      }
      publish([...batches, batch])
    },
    // Posts nothing by itself: the batch goes out with the next `postNext`.
    retry: (batchId: string) => change(batchId, { status: 'waiting' }),
    async postNext(items: readonly UploadItem[]): Promise<void> {
      for (const batch of batches) {
        const media = newMediaOf(batch, items)
        // Returning here, not going on, keeps the order: no later batch may overtake one that is
        // being posted or still waits for ids. A failed batch is passed over instead.
        if (posting.has(batch.id) || (batch.status === 'waiting' && !media)) return
        // A posted batch can come through here again, when a file that had failed gets its id
        // after all.
        if (media?.size && batch.status !== 'failed')
          return postBatch(batch, mediaMessageOf(batch, media))
      }
    },
  }
}
