/*
 * Takes a planned entry to the service's final media record. A start plan is first exchanged for a
 * resumable session, so new and resumed uploads share the same path of sending bytes and then
 * completing. A file the service already has sends nothing and only shows simulated progress. The
 * stored record is removed after completion or when an error means the session is dead; after
 * other errors it stays for the next attempt.
 */
import type { MediaRecord } from '../../../foundation/api/index.ts'
import { isDeadSession, type UploadEntry, type UploadPlan } from './upload-entries.ts'
import { createTransferReporter, restingTransferOf } from './upload-progress.ts'
import { forgetSession, rememberUpload, type UploadWork } from './upload-work.ts'

const SIMULATED_STEPS = 12
const SIMULATED_STEP_MS = 100

type PlanOf<Kind> = Extract<UploadPlan, { kind: Kind }>

/** Carries out a plan and answers the service's record of the stored file. */
export async function transferUpload(
  work: UploadWork,
  entry: UploadEntry,
  plan: UploadPlan,
): Promise<MediaRecord> {
  if (plan.kind === 'already-uploaded') {
    await simulateProgress(work, entry)
    return plan.media
  }
  try {
    const session = plan.kind === 'start' ? await startSession(work, entry, plan) : plan
    // From before the first byte the entry holds the session in place of the start plan, until
    // forgetSession clears it.
    entry.plan = session
    const record = await sendAndComplete(work, entry, session)
    await forgetSession(work, entry)
    return record
  } catch (error) {
    if (isDeadSession(error)) await forgetSession(work, entry)
    throw error
  }
}

/** A chip that jumped to its end would look as if nothing had been taken. */
async function simulateProgress({ entries }: UploadWork, entry: UploadEntry): Promise<void> {
  const { size } = entry.item.file
  for (let step = 1; step <= SIMULATED_STEPS; step += 1) {
    await new Promise((resolve) => setTimeout(resolve, SIMULATED_STEP_MS))
    entry.controller.signal.throwIfAborted()
    // For a file of 100 bytes the first step shows 8 and the twelfth 100, after about 1.2 seconds
    // in all.
    const sentBytes = Math.round((size * step) / SIMULATED_STEPS)
    entries.update(entry, { state: restingTransferOf(sentBytes, size) })
  }
}

async function startSession(
  work: UploadWork,
  entry: UploadEntry,
  { mediaId, upload }: PlanOf<'start'>,
): Promise<PlanOf<'resume'>> {
  const { signal } = entry.controller
  const sessionUri = await work.transport.startResumableSession({ upload }, { signal })
  signal.throwIfAborted()
  // Saved under the same content hash, this replaces the record with a null sessionUri that
  // registration left, which planResume would pass over.
  await rememberUpload(work, entry, { mediaId, sessionUri })
  return { kind: 'resume', mediaId, sessionUri, offset: 0 }
}

async function sendAndComplete(
  { entries, transport, media, chunkSize, projectId }: UploadWork,
  entry: UploadEntry,
  { mediaId, sessionUri, offset }: PlanOf<'resume'>,
): Promise<MediaRecord> {
  await transport.uploadResumable(entry.item.file, sessionUri, {
    offset,
    chunkSize,
    signal: entry.controller.signal,
    onProgress: createTransferReporter((state) => entries.update(entry, { state })),
  })
  entries.update(entry, { state: { status: 'completing' } })
  return media.completeUpload(mediaId, projectId)
}
