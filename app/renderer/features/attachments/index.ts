export {
  ConversationLocalAttachments,
  LocalAttachmentChips,
  LocalAttachmentList,
  StagedLocalAttachments,
} from './chips/attachment-lists.tsx'
export { byteSizeText } from './chips/byte-size-text.ts'
export { MediaChip, MediaChipAction } from './chips/media-chip.tsx'
export {
  type AttachmentTrace,
  attachmentTraceOf,
  canRetryAttachment,
  isAttachmentFailed,
  isAttachmentPreparing,
  type LocalAttachment,
  storedFileName,
} from './local-attachment.ts'
export type { AttachmentOutbox, TracedUpload } from './sending/attachment-outbox.ts'
export {
  type SharedAttachments,
  SharedAttachmentsProvider,
  useSharedAttachments,
} from './sending/shared-attachments.tsx'
export { fileOfMark } from './sending/file-of-mark.ts'
export { fileOfPendingUpload } from './sending/file-of-pending-upload.ts'
export {
  createUnsentParts,
  HOME_COMPOSER,
  type ImportedVideo,
  type ImportingLink,
} from './unsent-parts.ts'
