export {
  DraftUploadFailedError,
  InvalidProjectDocumentError,
  ProjectBusyError,
  ProjectDraftNotFoundError,
  ProjectHeadMovedError,
  SaveNotAppliedError,
} from './draft-errors.ts'
export { DraftPromotionTracker } from './draft-promotion-tracker.ts'
export {
  DraftSessionRenewer,
  type DraftSessionRenewerOptions,
  type OpenDraftSession,
} from './draft-session-renewer.ts'
export type { DraftSession, DraftUploadTarget, PutDraft } from './draft-session.ts'
export {
  type DraftBlock,
  draftBlockOf,
  type DraftProgress,
  type DraftStatus,
  DraftStatusStore,
  toDraftStatus,
} from './draft-status.ts'
export { browserSurroundings, type DraftSurroundings } from './draft-surroundings.ts'
export { DraftTimers } from './draft-timers.ts'
export {
  draftRenewalDelay,
  draftRetryDelay,
  draftTimings,
  fitsKeepaliveBody,
} from './draft-timings.ts'
export { draftForbiddenStatus, DraftUploader, type DraftUploaderOptions } from './draft-uploader.ts'
export {
  EditorDraftManager,
  type EditorDraftOptions,
  type PromotionKind,
} from './editor-draft-manager.ts'
export { IdleCheckpoint, type IdleCheckpointOptions } from './idle-checkpoint.ts'
export { LocalDraftStore } from './local-draft-store.ts'
export {
  deleteLocalDraft,
  listLocalDrafts,
  type LocalDraft,
  type LocalDraftKey,
  localDraftKey,
  pruneLocalDrafts,
  removeLocalDrafts,
  replaceLocalDrafts,
  writeLocalDraft,
} from './local-drafts.ts'
export { watchConnectivity } from './watch-connectivity.ts'
