import type { OutgoingMessage } from '../../../foundation/api/index.ts'
import type { UploadItem } from '../../uploads/index.ts'
import type { AttachmentTrace } from '../local-attachment.ts'

/** An upload, with what leads back to its file when the page ends before it is in the conversation. */
export type TracedUpload = { id: string; trace?: AttachmentTrace }

/** Where sent attachments and held texts go: the assistant's uploads, which the route hands in. */
export type AttachmentOutbox = {
  enqueue: (files: File[]) => UploadItem[]
  cancel: (itemId: string) => void
  /** The uploads become one media message. */
  addBatch: (
    conversationId: string,
    uploads: readonly TracedUpload[],
    options: { shouldReply: boolean },
  ) => void
  /** By conversation: the one message that waits for its uploads. */
  queuedMessages: ReadonlyMap<string, OutgoingMessage>
  queueMessage: (conversationId: string, message: OutgoingMessage) => void
}

export function appendQueuedText(
  queued: OutgoingMessage | undefined,
  text: string,
): OutgoingMessage {
  const earlier = queued?.parts.flatMap((part) => (part.type === 'text' ? part.text : [])) ?? []
  const parts = [{ type: 'text' as const, text: [...earlier, text].join('\n') }]
  return { clientMessageId: crypto.randomUUID(), parts, reply: true }
}
