import { useEffect, useEffectEvent, useRef } from 'react'

import {
  attachmentTraceOf,
  isAttachmentFailed,
  isAttachmentSendable,
  type LocalAttachment,
} from '../local-attachment.ts'
import type { LocalAttachments } from '../local/use-local-attachments.ts'
import type { AttachmentOutbox } from './attachment-outbox.ts'
import { readAttachmentsForUpload } from './read-prepared-attachment.ts'
import { useReadFailures } from './use-read-failures.ts'

type Sending = {
  sent: readonly LocalAttachment[]
  local: LocalAttachments
  outbox: AttachmentOutbox
}

/**
 * Uploads each sent attachment as soon as its copy is prepared. Each stays in the list until all
 * that were sent together are on their way; then they become one batch, in the order in which they
 * were attached.
 */
export function useLocalAttachmentSender({ sent, local, outbox }: Sending): void {
  const started = useRef(new Set<string>())
  // Any change has it read again.
  const failures = useReadFailures(sent, (id) => local.update(id, {}))
  // The person may have removed it while it was being read.
  const isStillSent = (id: string) => sent.some((other) => other.id === id)

  const upload = useEffectEvent((id: string, file: File) => {
    if (!isStillSent(id)) return
    failures.withdraw(id)
    const [item] = outbox.enqueue([file])
    local.update(id, { itemId: item!.id })
  })

  const tellOfFailure = useEffectEvent((id: string) => isStillSent(id) && failures.tell(id))

  useEffect(() => {
    for (const attachment of sent.filter(isAttachmentSendable)) {
      const { id } = attachment
      if (started.current.has(id)) continue
      started.current.add(id)
      readAttachmentsForUpload([attachment]).then(
        ([file]) => upload(id, file!),
        (error: unknown) => {
          started.current.delete(id)
          console.error('A local video could not be read to upload it', error)
          tellOfFailure(id)
        },
      )
    }
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- a new text retries a failed read
  }, [sent, outbox.queuedMessages])

  const addBatch = useEffectEvent((conversationId: string, together: LocalAttachment[]) => {
    const uploads = together.flatMap((attachment) =>
      attachment.itemId ? { id: attachment.itemId, trace: attachmentTraceOf(attachment) } : [],
    )
    if (uploads.length === 0) return
    // A held text follows the batch, and asks for the reply itself.
    const shouldReply = !outbox.queuedMessages.has(conversationId)
    // The list begins with the newest.
    outbox.addBatch(conversationId, uploads.toReversed(), { shouldReply })
    for (const attachment of together) {
      if (attachment.itemId) local.remove(attachment)
      else local.update(attachment.id, { isLeftBehind: true })
    }
  })

  useEffect(() => {
    for (const [conversationId, together] of Map.groupBy(sent, ({ owner }) => owner!)) {
      const isAnyUnfinished = together.some((one) => !one.itemId && !isAttachmentFailed(one))
      if (!isAnyUnfinished) addBatch(conversationId, together)
    }
  }, [sent])
}
