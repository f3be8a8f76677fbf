export * from './records/index.ts'
export { AnswerMismatchError } from './answer.ts'
export { ApiError, isNetworkFailure, toApiError } from './api-error.ts'
export { type ApiTransport, createApiTransport } from './api-transport.ts'
export {
  type CookieOptions,
  type CookieStore,
  createDesktopCookieStore,
  createDocumentCookieStore,
  createSetCookieCollector,
  defaultCookieStore,
} from './cookie-store.ts'
export { domainLogger } from './domain-logger.ts'
export { API_TIMEOUT_MS, createPlainHttpClient, type HttpClient } from './http-client.ts'
export { createSessionContext, type SessionContext } from './session-context.ts'
export { createSessionRefresher, type SessionRefresher } from './session-refresher.ts'
