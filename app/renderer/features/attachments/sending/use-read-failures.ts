import { useCallback, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { dismissToast, showToast, type ToastId } from '../../../design-system/index.ts'
import type { LocalAttachment } from '../local-attachment.ts'

/** Tells of each sent video that cannot be read, until it was read or is no longer to be sent. */
export function useReadFailures(
  sent: readonly LocalAttachment[],
  readAgain: (attachmentId: string) => void,
) {
  const { t } = useTranslation('desktop')
  const notices = useRef(new Map<string, ToastId>())

  const withdraw = useCallback((attachmentId: string): void => {
    const notice = notices.current.get(attachmentId)
    if (notice !== undefined) dismissToast(notice)
    notices.current.delete(attachmentId)
  }, [])

  useEffect(() => {
    for (const attachmentId of notices.current.keys())
      if (!sent.some(({ id }) => id === attachmentId)) withdraw(attachmentId)
  }, [sent, withdraw])

  return {
    withdraw,
    tell(attachmentId: string): void {
      if (notices.current.has(attachmentId)) return
      const forget = () => {
        if (notices.current.get(attachmentId) === notice) notices.current.delete(attachmentId)
      }
      const retry = () => {
        forget()
        readAgain(attachmentId)
      }
      // Each has an id of its own: a toast that is shown anew while it fades out goes with it.
      const notice = showToast(
        {
          status: 'error',
          title: t('media.failure.read_failed'),
          action: { label: t('download.retry'), onClick: retry },
        },
        { duration: Infinity, onDismiss: forget },
      )
      notices.current.set(attachmentId, notice)
    },
  }
}
