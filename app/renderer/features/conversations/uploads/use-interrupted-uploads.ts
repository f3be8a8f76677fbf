import { useEffect, useState } from 'react'

import type { Conversation } from '../../../foundation/api/index.ts'
import { reportError } from '../../../foundation/error-reporting/index.ts'
import type { PendingUploadRecord } from '../../uploads/index.ts'
import { useAssistantUploads } from './assistant-uploads.tsx'

/** Files that cannot be opened again have to be chosen anew. */
export const resumeLabelOf = (records: readonly PendingUploadRecord[]) =>
  records.every(({ handle }) => handle) ? 'thread.resume' : 'thread.resume_pick'

/** The uploads to this conversation that a reload or a quit on this computer cut off. */
export function useInterruptedUploads({ media }: Conversation): PendingUploadRecord[] {
  const { pendingUploads, items } = useAssistantUploads()
  const [records, setRecords] = useState<PendingUploadRecord[]>([])
  useEffect(() => {
    let isCurrent = true
    pendingUploads().then(
      (all) =>
        isCurrent &&
        setRecords(all.filter(({ mediaId }) => media?.[mediaId]?.status === 'PENDING_UPLOAD')),
      (error: unknown) => reportError({ error, tags: { assistant: 'pending-uploads' } }),
    )
    return () => void (isCurrent = false)
  }, [media, pendingUploads])
  return records.filter(({ mediaId }) => !items.some((item) => item.mediaId === mediaId))
}
