export {
  cachedConversation,
  mergeSavedMessages,
  refreshConversation,
  updateConversation,
  useConversationQuery,
} from './conversation-cache.ts'
export {
  ConversationProvider,
  useConversationComposer,
  useConversationSender,
  useConversationUploads,
} from './conversation-provider.tsx'
export { MAX_CONVERSATION_RESOURCES, useConversationResources } from './conversation-resources.ts'
export {
  channelVideoImportRequest,
  useChannelVideoImport,
  useHandOverImportedVideos,
  usePostUploadedMedia,
} from './media-messages.ts'
export { assistantQueryKeys } from './query-keys.ts'
export * from './start/suggestions.ts'
export { useStartConversation } from './start/use-start-conversation.ts'
export { textMessageOf } from './turns/outgoing-message.ts'
export { type ChatProject, projectHeaderOf, withProjectHeader } from './turns/project-header.ts'
export {
  cachedTurn,
  isTurnActive,
  isTurnAnswered,
  type TurnFailure,
  turnQuestionOf,
  type TurnRefusal,
  type TurnState,
  useIsTurnActive,
  useReturnedDraft,
  useTurn,
  useTurnWithoutText,
} from './turns/turn-state.ts'
export { UnsentMessages } from './unsent/unsent-messages.ts'
export { AssistantUploadsProvider, useAssistantUploads } from './uploads/assistant-uploads.tsx'
export { showTakesAtHome } from './uploads/takes-at-home.ts'
export {
  isBatchSettled,
  transferringItems,
  unpostedItemsOf,
  type UploadBatch,
} from './uploads/upload-batches.ts'
export {
  isTake,
  isUploadFailed,
  isUploadInFlight,
  isUploadReady,
  itemsOf,
  uploadBatchProgress,
} from './uploads/upload-status.ts'
export { resumeLabelOf, useInterruptedUploads } from './uploads/use-interrupted-uploads.ts'
export { recordRunReplacement } from './uploads/use-replace-run-media.ts'
export { useUploadFailureToast } from './uploads/use-upload-failure-toast.ts'
export { type LinkImport, useLinkImport } from './use-link-import.ts'
export { useQueuedMessageSender } from './use-queued-message-sender.ts'
export { useResend } from './use-resend.ts'
