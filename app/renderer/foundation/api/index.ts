export * from '@kavrix/service-records'
export { AnswerMismatchError } from './answer.ts'
export { ApiError, isNetworkFailure, toApiError } from './api-error.ts'
export type { ApiTransport } from './api-transport.ts'
export {
  type CookieOptions,
  type CookieStore,
  createDesktopCookieStore,
  createDocumentCookieStore,
  createSetCookieCollector,
  defaultCookieStore,
} from './cookie-store.ts'
export {
  createDesktopDomain,
  desktopPreferredLocales,
  isDesktopSignedIn,
  readDesktopSession,
  useIgnoreHandoffWhenSignedIn,
} from './desktop-session.ts'
export { createDomain, type Domain, type DomainOptions } from './domain.ts'
export { DomainProvider, useDomain } from './domain-provider.tsx'
export { domainLogger } from './domain-logger.ts'
export { HttpError } from './http-error.ts'
export type { SocialSessionRequest } from './session-context.ts'
export { AgentRunError, type AgentRunsContext } from './services/agent-runs-context.ts'
export {
  AssistantError,
  type AssistantContext,
  type AssistantRefusalReason,
  isConversationNotFound,
  refusalOf,
  type SendMessageOptions,
  type SendMessageResult,
} from './services/assistant-context.ts'
export {
  type CalendarContext,
  PublicationNotCancellableError,
} from './services/calendar-context.ts'
export type { CaptionsContext, TranscriptWord } from './services/catalogues/captions-context.ts'
export type { CatalogContext } from './services/catalogues/catalog-context.ts'
export type { CollectionContext, CollectionsQuery } from './services/collection-context.ts'
export {
  type ConnectionsContext,
  DesktopYoutubeConnectError,
  type ListedVideo,
  type ListedVideos,
} from './services/connections-context.ts'
export type { AdminContext, LocaleContext } from './services/cookie-contexts.ts'
export type { CreditsContext } from './services/credits-context.ts'
export { HighlightError, type HighlightsContext } from './services/highlights-context.ts'
export { type MediaContext, MediaError, type MediaLibraryQuery } from './services/media-context.ts'
export type { OnboardingContext } from './services/onboarding-context.ts'
export type { PagedResult } from './services/paging.ts'
export type { PaletteContext } from './services/catalogues/palette-context.ts'
export type { ProjectContext } from './services/projects/project-context.ts'
export type { ProjectDetectionsContext } from './services/projects/project-detections-context.ts'
export {
  DetectionsUnreadableError,
  DraftUploadFailedError,
  InvalidProjectDocumentError,
  ProjectBusyError,
  ProjectDocumentUnreadableError,
  ProjectDraftNotFoundError,
  ProjectHeadMovedError,
  ProjectNotFoundError,
  ProjectRevisionNotFoundError,
  RevisionUploadFailedError,
} from './services/projects/project-errors.ts'
export type { ProjectRendersContext } from './services/projects/project-renders-context.ts'
export type { ProjectsContext } from './services/projects/projects-context.ts'
export {
  isSocialNetworkDisconnectedError,
  SocialImportError,
  type SocialImportErrorCode,
  type SocialsContext,
} from './services/socials-context.ts'
export {
  isStockRateLimited,
  type StockContext,
  StockError,
  type StockSearch,
} from './services/catalogues/stock-context.ts'
export { mediaSourcePathOf, toGsUrl } from './services/storage-paths.ts'
export { MediaNotInProjectError, TranscriptionFailedError } from './services/transcripts-context.ts'
export type { UserContext } from './services/user-context.ts'
export type { UserEventsSubscription, UsersContext } from './services/users-context.ts'
export {
  type PostSuggestionsContext,
  type ScriptRequest,
  type ScriptWriterContext,
  ScriptWriterError,
} from './services/writing-contexts.ts'
export {
  type ChunkSizeRule,
  queryResumableOffset,
  type ResumableUploadOptions,
  startResumableSession,
  uploadResumable,
} from './uploads/resumable-uploads.ts'
export {
  ResumableUploadError,
  type ResumableUploadErrorCode,
  UploadStalledError,
} from './uploads/upload-errors.ts'
export type { UploadProgress } from './uploads/upload-progress.ts'
