/*
 * Gives the live entries of a batch a plan that the transfer can carry out. Files are hashed and
 * probed one after another, unless the hash is known already, and each hash is looked up in the
 * pending-upload store, where a record with a session can lead to a resume plan. Entries still
 * without a plan are registered together, and their tickets become start or already-uploaded
 * plans. Results are not returned: they are written to entry.plan, and errors go to entries.fail.
 */
import type { UploadRegistration, UploadTicket } from '../../../foundation/api/index.ts'
import { contentTypeOf } from '../files/media-formats.ts'
import type { VideoProbe } from '../files/video-probe.ts'
import {
  failureCodeOf,
  isDeadSession,
  isRefusalOfFile,
  type UploadEntry,
  type UploadPlan,
} from './upload-entries.ts'
import { createHashingReporter } from './upload-progress.ts'
import { forgetSession, rememberUpload, type UploadWork } from './upload-work.ts'

class MissingUploadTicketError extends Error {
  override readonly name = 'MissingUploadTicketError'

  constructor() {
    super('The API answered fewer files')
  }
}

/** Gives every entry of the batch a plan, or fails it. New files are registered in one request. */
export async function planUploads(work: UploadWork, batch: UploadEntry[]): Promise<void> {
  const { isLive, fail } = work.entries
  for (const entry of batch) {
    // The catch belongs to this one entry, so a file that cannot be read fails alone and the loop
    // goes on.
    if (isLive(entry)) await hashAndPlan(work, entry).catch((error) => fail(entry, error))
  }
  // Liveness is asked again here, because an entry may have been cancelled or have failed while
  // the others were being hashed.
  const unplanned = batch.filter((entry) => isLive(entry) && !entry.plan)
  if (unplanned.length > 0) await register(work, unplanned)
}

async function hashAndPlan(work: UploadWork, entry: UploadEntry): Promise<void> {
  const contentHash = entry.item.contentHash ?? (await hashAndProbe(work, entry))
  // Hashing can outlast a cancel. Without this check a cancelled entry would still be looked up
  // and might query its old session.
  if (!work.entries.isLive(entry)) return
  const resumed = await planResume(work, entry, contentHash)
  // A start plan from an earlier attempt is used again until its target expires. After that the
  // plan becomes null, which is what sends the entry to registration.
  entry.plan = resumed ?? (isUsable(entry.plan) ? entry.plan : null)
}

async function hashAndProbe(work: UploadWork, entry: UploadEntry): Promise<string> {
  const { update } = work.entries
  const { file } = entry.item
  const onProgress = createHashingReporter((state) => update(entry, { state }))
  update(entry, { state: { status: 'hashing', progress: 0 } })
  // Both run at the same time on the same file. If either rejects, the entry fails, even if the
  // other succeeded.
  const [contentHash, video] = await Promise.all([
    work.hasher.hash(file, onProgress),
    work.probeVideo(file),
  ])
  entry.probe = registrationProbeOf(video)
  update(entry, { contentHash, state: { status: 'hashing', progress: 1 } })
  return contentHash
}

async function planResume(
  work: UploadWork,
  entry: UploadEntry,
  contentHash: string,
): Promise<UploadPlan | null> {
  const record = await work.store.find(contentHash)
  // A missing record ends here too, since undefined differs from every size. A null sessionUri
  // means the upload was registered but no session was started, so there is no offset to ask for.
  if (record?.size !== entry.item.file.size || record.sessionUri === null) return null
  const { mediaId, sessionUri, size } = record
  try {
    // The upload may be another account's, whose media nobody here can use.
    await work.media.get(mediaId)
    const offset = await work.transport.queryResumableOffset(sessionUri, size, {
      signal: entry.controller.signal,
    })
    return { kind: 'resume', mediaId, sessionUri, offset }
  } catch (error) {
    // Only a dead session leads back to registration. Any other error fails the entry but leaves
    // the stored record, so a later attempt can still resume.
    if (!isDeadSession(error)) throw error
    await forgetSession(work, entry)
    return null
  }
}

async function register(work: UploadWork, batch: UploadEntry[]): Promise<void> {
  const { entries, media, projectId, handoffId } = work
  for (const entry of batch) entries.update(entry, { state: { status: 'registering' } })
  try {
    const files = batch.map((entry) => ({
      ...registrationOf(entry),
      ...(handoffId && { handoffId }),
    }))
    const tickets = await media.createUploads({ projectId, files })
    for (const [index, entry] of batch.entries()) {
      // Tickets are matched to entries by position, so files must be built in the order of the
      // batch.
      const ticket = tickets[index]
      if (!ticket) entries.fail(entry, new MissingUploadTicketError())
      else if (entries.isLive(entry)) await takeTicket(work, entry, ticket)
    }
  } catch (error) {
    // The service refuses a whole request for one file, and does not say for which.
    if (batch.length > 1 && isRefusalOfFile(failureCodeOf(error))) {
      // Each live entry is sent again on its own, so only the refused file fails. The recursion
      // ends there, because a batch of one takes the other branch.
      await Promise.all(batch.filter(entries.isLive).map((entry) => register(work, [entry])))
    } else {
      for (const entry of batch) entries.fail(entry, error)
    }
  }
}

/** From here on messages may name the media, so the computer has to know what it still owes them. */
async function takeTicket(work: UploadWork, entry: UploadEntry, ticket: UploadTicket) {
  entry.plan = planOf(ticket)
  const { mediaId } = ticket.media
  if (!ticket.alreadyUploaded) await rememberUpload(work, entry, { mediaId, sessionUri: null })
}

/**
 * The hash is present by now: an entry whose hashing failed is no longer live and does not reach
 * registration.
 */
const registrationOf = ({
  item: { file, contentHash },
  probe,
}: UploadEntry): UploadRegistration => ({
  fileName: file.name,
  contentType: contentTypeOf(file),
  sizeBytes: file.size,
  contentHash: contentHash!,
  probe,
})

/**
 * Without a duration there is no probe at all. Seconds become whole milliseconds, so 2.0404 gives
 * 2040, and an unknown hasAudio is sent as true.
 */
function registrationProbeOf(video: VideoProbe): UploadRegistration['probe'] {
  const { durationSecs, width, height, hasAudio } = video
  if (durationSecs === null) return null
  const durationMs = Math.round(durationSecs * 1000)
  return { durationMs, width, height, fps: null, hasAudio: hasAudio ?? true }
}

const planOf = (ticket: UploadTicket): UploadPlan =>
  ticket.alreadyUploaded
    ? { kind: 'already-uploaded', media: ticket.media }
    : { kind: 'start', mediaId: ticket.media.mediaId, upload: ticket.upload }

/**
 * Only start plans can expire here; null and the other kinds pass. An expiry date that cannot be
 * parsed gives NaN, which compares as false and counts as expired.
 */
const isUsable = (plan: UploadPlan | null): boolean =>
  plan?.kind !== 'start' || Date.parse(plan.upload.expiresAt) > Date.now()
