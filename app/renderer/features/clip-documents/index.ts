export { CLIP_TOOLS_SESSION_ID, clipQueryKeys } from './clip-query-keys.ts'
export { HeadMovedDialog } from './head-moved-dialog.tsx'
export { offerNewestRevision, saveNewestRevision } from './newest-revision.ts'
export {
  clipDocumentQueryOptions,
  OlderEditorProjectError,
  projectQueryOptions,
  readSavedClip,
  readStoredDocument,
  type SavedClip,
  useHeadClipDocument,
  useNeedsEditor,
  useProjectQuery,
} from './project-queries.ts'
export {
  type ClipSaveOutcome,
  type ClipSaves,
  flushClipSaves,
  handOverClipSaves,
  hasPendingClipSaves,
  hasUnsavedClip,
  holdClipSave,
  hurryClipSaves,
  isClipSaveRetrying,
  scheduleClipSave,
  subscribeClipSavesPending,
  isClipSaveAwaited,
  endClipSaveWaits,
  whenClipSaved,
} from './save-queue.ts'
export { UnsavedClipNotice } from './unsaved-clip-notice.tsx'
export { useAgentRevision } from './use-agent-revision.ts'
export { useProjectRename } from './use-project-rename.ts'
