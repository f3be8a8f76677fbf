/*
 * Finds the stored upload records that the conversation still lists as `PENDING_UPLOAD` and checks
 * for each whether it is at hand. The search runs again when the media change; its result is kept
 * in state and filtered on each render.
 */
import { useEffect, useState } from 'react'

import type { Conversation } from '../../../foundation/api/index.ts'
import { useDesktopApp } from '../../../foundation/desktop-app/index.ts'
import { reportError } from '../../../foundation/error-reporting/index.ts'
import { isRecordAtHand, type PendingUploadRecord } from '../../uploads/index.ts'
import { useAssistantUploads } from './assistant-uploads.tsx'

/** One that is not at hand has to be chosen anew. */
export type InterruptedUpload = PendingUploadRecord & { isAtHand: boolean }

/**
 * A single upload that is not at hand changes the label for the whole list.
 */
export const resumeLabelOf = (uploads: readonly InterruptedUpload[]) =>
  uploads.every(({ isAtHand }) => isAtHand) ? 'thread.resume' : 'thread.resume_pick'

/** The uploads to this conversation that a reload or a quit on this computer cut off. */
export function useInterruptedUploads({ media }: Conversation): InterruptedUpload[] {
  const desktopApp = useDesktopApp()
  const { pendingUploads, items } = useAssistantUploads()
  const [uploads, setUploads] = useState<InterruptedUpload[]>([])
  useEffect(() => {
    let isCurrent = true
    const find = async () => {
      const records = (await pendingUploads()).filter(
        ({ mediaId }) => media?.[mediaId]?.status === 'PENDING_UPLOAD',
      )
      const found = records.map(async (record) => ({
        ...record,
        isAtHand: await isRecordAtHand(record, desktopApp),
      }))
      const all = await Promise.all(found)
      // The cleanup clears the flag, so a slow search for earlier media cannot overwrite the
      // result of a newer one.
      if (isCurrent) setUploads(all)
    }
    find().catch((error: unknown) => reportError({ error, tags: { assistant: 'pending-uploads' } }))
    return () => void (isCurrent = false)
  }, [media, pendingUploads, desktopApp])
  // Filtered here and not in the search, so a resumed upload leaves the list as soon as it is
  // among the items.
  return uploads.filter(({ mediaId }) => !items.some((item) => item.mediaId === mediaId))
}
