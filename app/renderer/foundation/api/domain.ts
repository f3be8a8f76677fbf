/*
 * Wires the API client together: cookies hold the session, a refresher renews it, and the
 * transport sends requests with it. The getters hand these shared parts to the service contexts,
 * which are built anew at each call. What has to outlast a call therefore lives in the cookie
 * store, the transport or the cursor maps, not in a context. Two domains share a session only if
 * their stores read the same cookies.
 */
import { type AppConfig, getAppConfig } from '../configuration/index.ts'
import { type ApiTransport, createApiTransport } from './api-transport.ts'
import { type CookieStore, defaultCookieStore } from './cookie-store.ts'
import { createPlainHttpClient, type HttpClient } from './http-client.ts'
import { createAgentRunsContext } from './services/agent-runs-context.ts'
import { createAssistantContext } from './services/assistant-context.ts'
import { createCalendarContext } from './services/calendar-context.ts'
import { createCaptionsContext } from './services/catalogues/captions-context.ts'
import { createCatalogContext } from './services/catalogues/catalog-context.ts'
import { createPaletteContext } from './services/catalogues/palette-context.ts'
import { createStockContext } from './services/catalogues/stock-context.ts'
import { createCollectionContext } from './services/collection-context.ts'
import { createConnectionsContext } from './services/connections-context.ts'
import { createAdminContext, createLocaleContext } from './services/cookie-contexts.ts'
import { createCreditsContext } from './services/credits-context.ts'
import { createHighlightsContext } from './services/highlights-context.ts'
import { createDesktopHandoffContext, createMediaContext } from './services/media-context.ts'
import { createOnboardingContext } from './services/onboarding-context.ts'
import type { CursorMap } from './services/paging.ts'
import { createProjectContext } from './services/projects/project-context.ts'
import { createProjectDetectionsContext } from './services/projects/project-detections-context.ts'
import { createProjectRendersContext } from './services/projects/project-renders-context.ts'
import { createProjectsContext } from './services/projects/projects-context.ts'
import { createSocialsContext } from './services/socials-context.ts'
import { createUserContext } from './services/user-context.ts'
import { createUsersContext } from './services/users-context.ts'
import {
  createPostSuggestionsContext,
  createScriptWriterContext,
} from './services/writing-contexts.ts'
import { createSessionContext } from './session-context.ts'
import { createSessionRefresher, type SessionCallbacks } from './session-refresher.ts'

export type DomainOptions = {
  config?: AppConfig
  /** Read when no store is given. */
  cookieHeader?: string
  /**
   * Wins over `cookieHeader`, which is then not looked at.
   */
  cookie?: CookieStore
  callbacks?: SessionCallbacks
}

/** The root of the API client: one service per area, all over the same session. */
export type Domain = ReturnType<typeof createDomain>

/**
 * Defaults are worked out from left to right, so `cookieHeader` has to stand before `cookie`,
 * whose default reads it. With neither given, a page uses its document's cookies, and code without
 * a document starts with none.
 */
export function createDomain({
  config = getAppConfig(),
  cookieHeader,
  cookie = defaultCookieStore(cookieHeader),
  callbacks,
}: DomainOptions = {}) {
  // Sends without a session. The session context gets this client because `api` cannot exist yet:
  // it needs the refresher, which in turn needs the session context.
  const fetcher: HttpClient = createPlainHttpClient()
  const sessionContext = createSessionContext({ config, fetcher, cookie })
  // One refresher for the whole domain, so that all requests sent through `api` turn to the same
  // one for the current session.
  const refresher = createSessionRefresher({ sessionContext, callbacks })
  const api: ApiTransport = createApiTransport({ config, refresher, cookie })
  // Kept outside the contexts: a map created within `getCollectionContext` would be empty again at
  // each call.
  const collectionCursors: CursorMap = new Map()
  // Shared by the caption and palette contexts, so their keys must not collide.
  const catalogCursors: CursorMap = new Map()

  return {
    config,
    cookie,
    fetcher,
    api,
    collectionCursors,
    catalogCursors,
    getConfig: () => config,
    // Works on the cookies that the transport reads at each request, so a value set here goes out
    // with the next one.
    getAdminContext: () => createAdminContext(config, cookie),
    // Another object than the one the refresher holds, but over the same cookies, so a session
    // created here is used by the next request.
    getSessionContext: () => createSessionContext({ config, fetcher, cookie }),
    getUsersContext: () => createUsersContext(api),
    getProjectsContext: () => createProjectsContext(api),
    getProjectRendersContext: () => createProjectRendersContext(api),
    getProjectDetectionsContext: () => createProjectDetectionsContext(api),
    getMediaContext: () => createMediaContext(api),
    getHighlightsContext: () => createHighlightsContext(api),
    getAssistantContext: () => createAssistantContext(api),
    getPostSuggestionsContext: () => createPostSuggestionsContext(api),
    getStockContext: () => createStockContext(api),
    getAgentRunsContext: () => createAgentRunsContext(api),
    // Gets the cookie store besides the transport, unlike the contexts that only talk to the
    // service.
    getUserContext: () => createUserContext(api, cookie),
    getLocaleContext: () => createLocaleContext(config, cookie),
    getCreditsContext: () => createCreditsContext(api),
    getProjectContext: () => createProjectContext(api),
    getOnboardingContext: () => createOnboardingContext(api),
    getConnectionsContext: () => createConnectionsContext(api),
    getSocialsContext: () => createSocialsContext(api),
    getDesktopHandoffContext: () => createDesktopHandoffContext(api),
    getCollectionContext: () => createCollectionContext(api, collectionCursors),
    getCalendarContext: () => createCalendarContext(api),
    getCatalogContext: () => createCatalogContext(api),
    getCaptionsContext: () => createCaptionsContext(api, catalogCursors),
    getPaletteContext: () => createPaletteContext(api, catalogCursors),
    getScriptWriterContext: () => createScriptWriterContext(api),
  }
}
