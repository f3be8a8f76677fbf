export { CLIP_TOOLS_SESSION_ID, clipQueryKeys } from './clip-query-keys.ts'
export { HeadMovedDialog } from './head-moved-dialog.tsx'
export {
  clipDocumentQueryOptions,
  readStoredDocument,
  useHeadClipDocument,
  useProjectQuery,
} from './project-queries.ts'
export {
  type ClipSaveOutcome,
  type ClipSaves,
  flushClipSaves,
  handOverClipSaves,
  hasPendingClipSaves,
  holdClipSave,
  hurryClipSaves,
  scheduleClipSave,
  subscribeClipSavesPending,
} from './save-queue.ts'
