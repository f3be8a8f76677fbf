export * from '@kavrix/service-records'
export { claimsOf } from './access-token.ts'
export { AnswerMismatchError } from './answer.ts'
export { ApiError, isNetworkFailure, toApiError } from './api-error.ts'
export { type CookieStore, createSetCookieCollector } from './cookie-store.ts'
export {
  createDesktopDomain,
  desktopPreferredLocales,
  isDesktopSignedIn,
  readDesktopSession,
  useIgnoreHandoffWhenSignedIn,
} from './desktop-session.ts'
export { createDomain, type Domain } from './domain.ts'
export { DomainProvider, useDomain } from './domain-provider.tsx'
export { domainLogger } from './domain-logger.ts'
export { HttpError } from './http-error.ts'
export type { SocialSessionRequest } from './session-context.ts'
export {
  AssistantError,
  type AssistantContext,
  type AssistantRefusalReason,
  isConversationNotFound,
  refusalOf,
} from './services/assistant-context.ts'
export { PublicationNotCancellableError } from './services/calendar-context.ts'
export type { CaptionsContext } from './services/catalogues/captions-context.ts'
export type { CollectionContext } from './services/collection-context.ts'
export { DesktopYoutubeConnectError, type ListedVideo } from './services/connections-context.ts'
export { HighlightError } from './services/highlights-context.ts'
export { type MediaContext, MediaError } from './services/media-context.ts'
export type { PagedResult } from './services/paging.ts'
export {
  InvalidProjectDocumentError,
  ProjectBusyError,
  ProjectDocumentUnreadableError,
  ProjectDraftNotFoundError,
  ProjectHeadMovedError,
  ProjectNotFoundError,
} from './services/projects/project-errors.ts'
export type { ProjectsContext } from './services/projects/projects-context.ts'
export { isSocialNetworkDisconnectedError, SocialImportError } from './services/socials-context.ts'
export {
  isStockRateLimited,
  StockError,
  type StockSearch,
} from './services/catalogues/stock-context.ts'
export {
  mediaGsUrlOf,
  mediaIdOfStoragePath,
  mediaSourcePathOf,
  toGsUrl,
} from './services/storage-paths.ts'
export type { UserEventsSubscription } from './services/users-context.ts'
export {
  type ChunkSizeRule,
  queryResumableOffset,
  startResumableSession,
  uploadResumable,
} from './uploads/resumable-uploads.ts'
export { ResumableUploadError } from './uploads/upload-errors.ts'
export type { UploadProgress } from './uploads/upload-progress.ts'
