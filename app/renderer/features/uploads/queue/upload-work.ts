/*
 * Bundles what the planning and transfer steps share, and keeps the pending-upload store in line
 * with their progress. One record per content hash is written when an upload is registered and
 * again when its session starts, and removed when that session is finished or dead. Both helpers
 * catch store errors and report them, so callers can await them without a catch.
 */
import type {
  ChunkSizeRule,
  MediaContext,
  queryResumableOffset,
  startResumableSession,
  uploadResumable,
} from '../../../foundation/api/index.ts'
import { reportError } from '../../../foundation/error-reporting/index.ts'
import type { VideoProbe } from '../files/video-probe.ts'
import type { FileHasher } from './file-hasher.ts'
import type { PendingUploadRecord, PendingUploadStore } from './pending-upload-store.ts'
import type { UploadEntries, UploadEntry } from './upload-entries.ts'

export type UploadCollaborators = {
  store: PendingUploadStore
  hasher: FileHasher
  probeVideo: (file: File) => Promise<VideoProbe>
  transport: {
    startResumableSession: typeof startResumableSession
    queryResumableOffset: typeof queryResumableOffset
    uploadResumable: typeof uploadResumable
  }
}

/** What the steps of an upload work with. */
export type UploadWork = UploadCollaborators & {
  entries: UploadEntries
  media: Pick<MediaContext, 'get' | 'createUploads' | 'completeUpload'>
  chunkSize?: ChunkSizeRule
  handoffId?: string
  projectId?: string
}

/** The store only makes resuming possible: its failures never fail an upload. */
export function reportStoreFailure(error: unknown): void {
  reportError({ error, level: 'warning', tags: { uploads: 'pending-upload-store' } })
}

export async function rememberUpload(
  { store }: UploadWork,
  { item: { file, contentHash }, handle }: UploadEntry,
  target: Pick<PendingUploadRecord, 'mediaId' | 'sessionUri'>,
): Promise<void> {
  const { size, name, lastModified } = file
  // The hash is the key of the store, so hashing must be done before this is called.
  const facts = { contentHash: contentHash!, size, name, lastModified, handle }
  // Each save sets createdAt anew, so the lifetime of a record starts again once its session is
  // known.
  await store.save({ ...facts, ...target, createdAt: Date.now() }).catch(reportStoreFailure)
}

export async function forgetSession({ store }: UploadWork, entry: UploadEntry): Promise<void> {
  // Cleared before the store is touched, so the entry lets go of the session even if the removal
  // fails.
  entry.plan = null
  const { contentHash } = entry.item
  if (contentHash) await store.remove(contentHash).catch(reportStoreFailure)
}
