/*
 * Sits between the browser and the network: it swaps the browser's origin for the application's in
 * requests to chosen services, swaps it back in their answers, and has main-frame navigations
 * decided before they load. Each pause goes through proceed, which picks one reply by the stage of
 * the request. A paused request waits for that reply, so every path has to send exactly one.
 */
import type { DebuggingSession } from '../chromium/debugging-connection.ts'
import type { PageAddresses } from '../page/page-addresses.ts'
import type { NavigationTarget } from '../platform.ts'

type Header = { name: string; value: string }

type PausedRequest = {
  requestId: string
  frameId: string
  resourceType: string
  request: { url: string; headers: Record<string, string> }
  redirectedRequestId?: string
  responseStatusCode?: number
  responseHeaders?: Header[]
  responseErrorReason?: string
}

export type RequestInterceptionOptions = {
  session: DebuggingSession
  mainFrame: string
  addresses: PageAddresses
  /** Outside origins that must see the application's own origin, not the browser's. */
  servicesOfPage: readonly string[]
  decideNavigation(target: NavigationTarget): 'allow' | 'cancel'
}

const isHeader = (name: string) => (header: Header) => header.name.toLowerCase() === name

export const interceptRequests = async ({
  session,
  mainFrame,
  addresses,
  servicesOfPage,
  decideNavigation,
}: RequestInterceptionOptions): Promise<void> => {
  const isNavigation = (paused: PausedRequest): boolean =>
    paused.resourceType === 'Document' && paused.frameId === mainFrame

  // A request without an Origin header, or with a foreign one, goes on untouched. Otherwise the
  // whole list is sent, since given headers replace the request's own.
  const continueRequest = ({ requestId, request }: PausedRequest): Promise<unknown> => {
    const headers = Object.entries(request.headers).map(([name, value]) => ({ name, value }))
    const origin = headers.find(isHeader('origin'))
    if (origin?.value !== addresses.pageOrigin) {
      return session.send('Fetch.continueRequest', { requestId })
    }
    origin.value = addresses.fromBrowser(origin.value)
    return session.send('Fetch.continueRequest', { requestId, headers })
  }

  const continueResponse = (paused: PausedRequest): Promise<unknown> => {
    const { requestId, responseStatusCode, responseHeaders = [] } = paused
    const allowed = responseHeaders.find(isHeader('access-control-allow-origin'))
    // Nothing is replaced when the service sent no such header or when translation leaves its
    // value the same.
    if (!allowed || addresses.toBrowser(allowed.value) === allowed.value) {
      return session.send('Fetch.continueResponse', { requestId })
    }
    allowed.value = addresses.toBrowser(allowed.value)
    return session.send('Fetch.continueResponse', {
      requestId,
      responseCode: responseStatusCode,
      responseHeaders,
    })
  }

  const proceed = (paused: PausedRequest): Promise<unknown> => {
    const { requestId, request, redirectedRequestId } = paused
    // A failed response also has no status code. Tested any later, it would pass for a new request
    // and might be decided as a navigation again.
    if (paused.responseErrorReason) return session.send('Fetch.continueRequest', { requestId })
    if (paused.responseStatusCode !== undefined) return continueResponse(paused)
    // Documents of inner frames are paused too, but only those of the main frame are decided.
    if (!isNavigation(paused)) return continueRequest(paused)
    const url = addresses.fromBrowser(request.url)
    if (decideNavigation({ url, isRedirect: redirectedRequestId !== undefined }) === 'allow') {
      return session.send('Fetch.continueRequest', { requestId })
    }
    return session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
  }

  // Listening starts before Fetch.enable, so that no pause goes unheard.
  session.on<PausedRequest>('Fetch.requestPaused', (paused) => {
    // A request whose page has gone can no longer be answered.
    proceed(paused).catch(() => {})
  })

  // Services are paused twice: at the request for Origin, at the response for the allowed origin.
  const services = servicesOfPage.map((origin) => `${origin}/*`)
  await session.send('Fetch.enable', {
    patterns: [
      { urlPattern: '*', resourceType: 'Document', requestStage: 'Request' },
      ...services.map((urlPattern) => ({ urlPattern, requestStage: 'Request' })),
      ...services.map((urlPattern) => ({ urlPattern, requestStage: 'Response' })),
    ],
  })
}
