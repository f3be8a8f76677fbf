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
  /** Adds the text to the message that waits, whatever it is by then. */
  holdText: (conversationId: string, text: string) => void
  /** What the person wrote of it; it no longer waits. */
  takeHeldText: (conversationId: string) => string
}
