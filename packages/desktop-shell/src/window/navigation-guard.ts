import type { DebuggingSession } from '../chromium/index.ts'
import type { PageAddresses } from '../page/index.ts'
import type { NavigationTarget } from '../platform.ts'

type PausedRequest = {
  requestId: string
  frameId: string
  request: { url: string }
  redirectedRequestId?: string
}

export type NavigationGuardOptions = {
  session: DebuggingSession
  mainFrame: string
  addresses: PageAddresses
  decideNavigation(target: NavigationTarget): 'allow' | 'cancel'
}

/** Holds every request for a document until the application has decided about it. */
export const guardNavigation = async ({
  session,
  mainFrame,
  addresses,
  decideNavigation,
}: NavigationGuardOptions): Promise<void> => {
  const isAllowed = ({ frameId, request, redirectedRequestId }: PausedRequest): boolean => {
    const url = addresses.fromBrowser(request.url)
    const isRedirect = redirectedRequestId !== undefined
    return frameId !== mainFrame || decideNavigation({ url, isRedirect }) === 'allow'
  }

  session.on<PausedRequest>('Fetch.requestPaused', (paused) => {
    const { requestId } = paused
    const answer = isAllowed(paused)
      ? session.send('Fetch.continueRequest', { requestId })
      : session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
    // A request whose page has gone can no longer be answered.
    answer.catch(() => {})
  })
  await session.send('Fetch.enable', {
    patterns: [{ urlPattern: '*', resourceType: 'Document', requestStage: 'Request' }],
  })
}
