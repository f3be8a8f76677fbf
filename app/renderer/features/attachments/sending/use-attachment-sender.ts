import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import type { UploadItem } from '../../uploads/index.ts'
import {
  isAttachmentFailed,
  isAttachmentSendable,
  type LocalAttachment,
} from '../local-attachment.ts'
import type { AttachmentOutbox } from './attachment-outbox.ts'
import { readPreparedAttachment } from './read-prepared-attachment.ts'

type Unbatched = { conversationId: string; item: UploadItem }

type Sending = {
  sent: readonly LocalAttachment[]
  remove: (attachment: LocalAttachment) => void
  outbox: AttachmentOutbox
}

const isUnfinishedFor = (conversationId: string, sent: readonly LocalAttachment[]): boolean =>
  sent.some((attachment) => attachment.owner === conversationId && !isAttachmentFailed(attachment))

/**
 * Uploads each sent attachment as soon as its copy is prepared, and makes one batch of all that
 * were sent together. Answers whether a conversation still waits for any of it.
 */
export function useLocalAttachmentSender({ sent, remove, outbox }: Sending) {
  const { t } = useTranslation('desktop')
  const [unbatched, setUnbatched] = useState<readonly Unbatched[]>([])
  const started = useRef(new Set<string>())

  const upload = useEffectEvent((id: string, conversationId: string, file: File) => {
    const attachment = sent.find((other) => other.id === id)
    // The person may have removed it while it was being read.
    if (!attachment) return
    const added = outbox.enqueue([file]).map((item) => ({ conversationId, item }))
    setUnbatched((earlier) => [...earlier, ...added])
    remove(attachment)
  })

  useEffect(() => {
    for (const attachment of sent.filter(isAttachmentSendable)) {
      const { id, owner } = attachment
      if (started.current.has(id)) continue
      started.current.add(id)
      readPreparedAttachment(attachment).then(
        (file) => upload(id, owner, file),
        (error: unknown) => {
          started.current.delete(id)
          console.error('A local video could not be read to upload it', error)
          showToast({ status: 'error', title: t('media.failure.read_failed') }, { id })
        },
      )
    }
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- a new text retries a failed read
  }, [sent, outbox.queuedMessages, t])

  const addBatch = useEffectEvent((conversationId: string, batch: Unbatched[]) => {
    // A held text follows the batch, and asks for the reply itself.
    const shouldReply = !outbox.queuedMessages.has(conversationId)
    outbox.addBatch(
      conversationId,
      batch.map(({ item }) => item),
      { shouldReply },
    )
    setUnbatched((all) => all.filter((one) => !batch.includes(one)))
  })

  useEffect(() => {
    for (const [conversationId, batch] of Map.groupBy(unbatched, (one) => one.conversationId)) {
      // oxlint-disable-next-line react/set-state-in-effect -- the wait must end in the render that has the batch
      if (!isUnfinishedFor(conversationId, sent)) addBatch(conversationId, batch)
    }
  }, [unbatched, sent])

  return (conversationId: string): boolean =>
    isUnfinishedFor(conversationId, sent) ||
    unbatched.some((one) => one.conversationId === conversationId)
}
