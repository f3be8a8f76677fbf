/*
 * Brings files into a project through the cloud. A file is queued and sent, a video is then
 * awaited until it can be played, and the stored medium is imported by its URL; a medium that is
 * stored already goes straight to the import. All of this runs as tracked work in the shared
 * upload list, which gets a retry function along with it. One queue serves the files sent, and its
 * finished records are handed to a set of listeners, one for each file under way.
 */
import { mediaFromUrl } from '@kavrix/editor-document'

import {
  createMediaUploadQueue,
  isAcceptedImageOrMediaFile,
  type MediaUploadQueue,
} from '../../features/uploads/index.ts'
import type { Domain, MediaRecord } from '../../foundation/api/index.ts'
import type { MediaEvents } from './media-events.ts'
import type { UploadEntry, UploadList } from './upload-list.ts'
import { type ImportMedia, type UploadKind, uploadKindOf } from './upload-rules.ts'
import { waitUntilPlayable } from './wait-until-playable.ts'

/** A medium that is already stored, such as one sent from a phone. */
export type ReceivedMedia = { hash: string; url: string; kind: UploadKind; name?: string | null }

export type CloudOptions = {
  domain: Domain
  projectId: string
  events: MediaEvents
  importMedia: ImportMedia
}

class MediaUploadFailedError extends Error {
  override readonly name = 'MediaUploadFailedError'
}

export function createCloudUploads({
  domain,
  projectId,
  events,
  importMedia,
  list,
}: CloudOptions & { list: UploadList }) {
  // The queue reports finished records through one callback, so each waiting `send` listens here
  // and picks out its own.
  const uploadedListeners = new Set<(record: MediaRecord) => void>()
  // Made on demand: a desktop editor never uploads through it.
  let queue: MediaUploadQueue | undefined
  const openQueue = () =>
    (queue ??= createMediaUploadQueue({
      media: domain.getMediaContext(),
      projectId,
      acceptsFile: isAcceptedImageOrMediaFile,
      onUploaded: (record) => uploadedListeners.forEach((listener) => listener(record)),
    }))

  // Settles once the queue reports a record, a failure or when the entry is aborted. Any error
  // also cancels the queued item, and both subscriptions end in each case.
  async function send(entry: UploadEntry, file: File): Promise<MediaRecord> {
    const queue = openQueue()
    const itemId = queue.enqueue([file])[0]?.id
    if (!itemId) throw new MediaUploadFailedError(`${file.name} was not queued`)
    const { promise, resolve, reject } = Promise.withResolvers<MediaRecord>()
    let mediaId: string | null = null
    let hasSentBytes = false
    // Without sent bytes the media is one that the account already had.
    entry.discard = async () => {
      if (hasSentBytes && mediaId) await domain.getMediaContext().remove(mediaId)
    }

    function follow(): void {
      const item = queue.getItems().find(({ id }) => id === itemId)
      // The last known id is kept even if the item has left the queue, because both `settle` and
      // `discard` still need it.
      mediaId = item?.mediaId ?? mediaId
      if (item?.state.status === 'uploading') {
        hasSentBytes = true
        list.update(entry, { progress: item.state.progress * 100 })
      } else if (item?.state.status === 'failed') {
        reject(new MediaUploadFailedError(`${file.name}: ${item.state.code}`))
      }
    }
    // Records of other files arrive here as well and are told apart by their media id.
    const settle = (record: MediaRecord) => record.mediaId === mediaId && resolve(record)

    const { signal } = entry.abort
    // The abort only rejects the promise; the catch below is what takes the item out of the queue.
    signal.addEventListener('abort', () => reject(signal.reason))
    uploadedListeners.add(settle)
    const unsubscribe = queue.subscribe(follow)
    // The item was queued before the subscription began, so its state is read once by hand. A file
    // refused on the spot might otherwise never be noticed.
    follow()
    try {
      return await promise
    } catch (error) {
      queue.cancel(itemId)
      throw error
    } finally {
      unsubscribe()
      uploadedListeners.delete(settle)
    }
  }

  // `file` gives the entry its name and kind at once, while `recording` may still be in the
  // making; its result is what gets sent.
  function start(file: File, recording?: Promise<File>): Promise<string> {
    const { name } = file
    const kind = uploadKindOf(file.type)
    const isRecording = recording !== undefined
    const upload = { name, kind, status: 'uploading', progress: 0, isRecording } as const
    // The retry is bound to the same promise, so a finished recording is sent again and not made
    // again.
    return list.track(upload, start.bind(undefined, file, recording), async (entry) => {
      const { signal } = entry.abort
      const record = await send(entry, (await recording) ?? file)
      if (kind === 'video') {
        list.update(entry, { status: 'processing', progress: 100 })
        await waitUntilPlayable(domain, events, record, signal)
      }
      // Catches a cancel that came after the sending, so that a cancelled file is not imported.
      signal.throwIfAborted()
      if (!record.url) throw new MediaUploadFailedError(`${record.mediaId} has no storage URL`)
      return importMedia(mediaFromUrl(record.url, kind, name))
    })
  }

  // An empty or missing name gives way to the hash. A retry repeats only the import, as there is
  // nothing to send.
  function receive(media: ReceivedMedia): Promise<string> {
    const { kind, url } = media
    const name = media.name || media.hash
    return list.track(
      { name, kind, status: 'processing', progress: 100 },
      () => receive(media),
      () => importMedia(mediaFromUrl(url, kind, name)),
    )
  }

  function dispose(): void {
    queue?.dispose()
    // Clearing the variable lets a later send open a new queue instead of using the disposed one.
    queue = undefined
  }

  return { start, receive, dispose }
}
