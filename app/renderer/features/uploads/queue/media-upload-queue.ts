/*
 * Turns files into entries, plans each batch together and sends the planned entries through a line
 * with few places. The entries collection is the shared state that planning, transfers and
 * cancelling work on; the line adds the waiting turns and the media ids in transfer. An entry can
 * be cancelled while something is awaited, so whether it is live is checked before it joins the
 * line and again before its transfer starts.
 */
import {
  type MediaRecord,
  queryResumableOffset,
  startResumableSession,
  uploadResumable,
} from '../../../foundation/api/index.ts'
import type { FileWithHandle } from '../files/file-handles.ts'
import { isAcceptedMediaFile } from '../files/media-formats.ts'
import { probeVideoMetadata } from '../files/video-probe.ts'
import { createFileHasher } from './file-hasher.ts'
import { openPendingUploadStore, type PendingUploadRecord } from './pending-upload-store.ts'
import { planUploads } from './plan-uploads.ts'
import { transferUpload } from './transfer-upload.ts'
import { createUploadEntries, type UploadEntry, type UploadPlan } from './upload-entries.ts'
import { UNSUPPORTED_TYPE, type UploadItem, type UploadState } from './upload-item.ts'
import { restingTransferOf } from './upload-progress.ts'
import { forgetSession, type UploadCollaborators, type UploadWork } from './upload-work.ts'

/**
 * Counts media in transfer across the whole queue, not per batch.
 */
const MAX_TRANSFERS = 3

export type MediaUploadQueueOptions = Pick<
  UploadWork,
  'media' | 'chunkSize' | 'handoffId' | 'projectId'
> & {
  acceptsFile?: (file: File) => boolean
  onUploaded?: (media: MediaRecord) => void
}

/** The one road from a file on this computer to a media record of the service. */
export type MediaUploadQueue = {
  enqueue: (files: readonly (File | FileWithHandle)[]) => UploadItem[]
  cancel: (itemId: string) => void
  retry: (itemId: string) => void
  pendingUploads: () => Promise<PendingUploadRecord[]>
  subscribe: (listener: () => void) => () => void
  /** The same list until something changes. */
  getItems: () => readonly UploadItem[]
  /** Stops everything, yet keeps the started sessions for the next time. */
  dispose: () => void
}

export function createMediaUploadQueue(
  { acceptsFile = isAcceptedMediaFile, onUploaded, ...options }: MediaUploadQueueOptions,
  {
    store = openPendingUploadStore(),
    hasher = createFileHasher(),
    probeVideo = probeVideoMetadata,
    transport = { startResumableSession, queryResumableOffset, uploadResumable },
  }: Partial<UploadCollaborators> = {},
): MediaUploadQueue {
  const entries = createUploadEntries()
  const work: UploadWork = { ...options, entries, store, hasher, probeVideo, transport }
  const lineUp = createTransferLine(work, onUploaded)

  async function prepare(batch: UploadEntry[]): Promise<void> {
    await planUploads(work, batch)
    // An entry that planning left without a plan, or that was cancelled meanwhile, gets no turn.
    for (const entry of batch) if (entry.plan && entries.isLive(entry)) lineUp(entry, entry.plan)
  }

  return {
    subscribe: entries.subscribe,
    getItems: entries.getItems,
    pendingUploads: store.list,
    enqueue(files) {
      // Refused files get an entry too, already failed, so the items returned match the given
      // files one to one and in order.
      const batch = files.map((given) => entryOf(given, acceptsFile))
      const items = batch.map(({ item }) => item)
      entries.add(batch)
      // Not awaited: the caller gets its items at once while planning runs on.
      void prepare(batch)
      return items
    },
    cancel(itemId) {
      const entry = entries.find(itemId)
      if (!entry) return
      entries.remove(entry)
      const { contentHash, state } = entry.item
      // The entry has already left the list, so a match is another item with the same bytes, which
      // still needs the session.
      const isShared = entries.getItems().some((other) => other.contentHash === contentHash)
      if (state.status !== 'uploaded' && !isShared) void forgetSession(work, entry)
    },
    retry(itemId) {
      const entry = entries.find(itemId)
      // An unknown id ends here too, since its missing status is not "failed".
      if (entry?.item.state.status !== 'failed' || entry.item.state.code === UNSUPPORTED_TYPE)
        return
      // The entry is planned again as a batch of one, so a retry does not simply repeat the plan
      // that failed.
      entries.revive(entry)
      void prepare([entry])
    },
    dispose() {
      entries.abortAll()
      hasher.dispose()
    },
  }
}

function entryOf(given: File | FileWithHandle, acceptsFile: (file: File) => boolean): UploadEntry {
  // A plain File has no "file" property, which tells the two kinds of input apart.
  const { file, handle } = 'file' in given ? given : { file: given, handle: null }
  const state: UploadState = acceptsFile(file)
    ? { status: 'hashing', progress: 0 }
    : { status: 'failed', code: UNSUPPORTED_TYPE, stage: 'upload' }
  const item = { id: crypto.randomUUID(), file, contentHash: null, mediaId: null, state }
  return { item, handle, probe: null, plan: null, controller: new AbortController() }
}

/**
 * The plan of a waiting turn may be replaced, when another turn finishes the same media first.
 */
type Turn = { entry: UploadEntry; plan: UploadPlan; mediaId: string }

/**
 * Gives the function that lets a planned entry wait for one of the few transfers. The same bytes
 * queued twice are one media: the second entry waits for the first, and sends only if that fails.
 */
function createTransferLine(work: UploadWork, onUploaded?: (media: MediaRecord) => void) {
  const { isLive, update, fail } = work.entries
  // A Set is walked in the order of insertion, so turns are served first come, first served.
  const waiting = new Set<Turn>()
  const transferring = new Set<string>()

  async function run({ entry, plan, mediaId }: Turn): Promise<void> {
    // Happens before the first await, so the loop in pump already counts this transfer when it
    // looks at the next turn.
    transferring.add(mediaId)
    try {
      const media = await transferUpload(work, entry, plan)
      update(entry, { mediaId: media.mediaId, state: { status: 'uploaded' } })
      // Must precede the pump below: waiting turns for the same media then start with the finished
      // record and have nothing to send.
      for (const turn of waiting)
        if (turn.mediaId === mediaId) turn.plan = { kind: 'already-uploaded', media }
      onUploaded?.(media)
    } catch (error) {
      fail(entry, error)
    }
    // Reached after success and failure alike. The id has to go before pump runs, or a waiting
    // turn for the same media would be passed over.
    transferring.delete(mediaId)
    pump()
  }

  function pump(): void {
    // With turns for media A, A, B, C, D and nothing in transfer, the first A, B and C start. The
    // second A is passed over but keeps its place, and D waits for a free one.
    for (const turn of waiting) {
      if (transferring.size >= MAX_TRANSFERS) return
      if (transferring.has(turn.mediaId)) continue
      waiting.delete(turn)
      // A cancelled turn is dropped here without taking a place.
      if (isLive(turn.entry)) void run(turn)
    }
  }

  return (entry: UploadEntry, plan: UploadPlan): void => {
    const mediaId = plan.kind === 'already-uploaded' ? plan.media.mediaId : plan.mediaId
    // Only a resumed upload has bytes stored already; the other plans show 0 while they wait.
    const offset = plan.kind === 'resume' ? plan.offset : 0
    update(entry, { mediaId, state: restingTransferOf(offset, entry.item.file.size) })
    waiting.add({ entry, plan, mediaId })
    pump()
  }
}
