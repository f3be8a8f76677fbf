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
  /** Documents wait for it, so that the application can ask for its page at once. */
  prepared: Promise<unknown>
}

/** Holds every request for a document until the application has decided about it. */
export const guardNavigation = async ({
  session,
  mainFrame,
  addresses,
  decideNavigation,
  prepared,
}: NavigationGuardOptions): Promise<void> => {
  const isAllowed = ({ frameId, request, redirectedRequestId }: PausedRequest): boolean => {
    const url = addresses.fromBrowser(request.url)
    const isRedirect = redirectedRequestId !== undefined
    return frameId !== mainFrame || decideNavigation({ url, isRedirect }) === 'allow'
  }

  // A request that is never answered would keep the application waiting for its page for ever.
  const isPrepared = prepared.then(
    () => true,
    () => false,
  )

  const answer = async (paused: PausedRequest): Promise<void> => {
    const { requestId } = paused
    if (isAllowed(paused) && (await isPrepared)) {
      await session.send('Fetch.continueRequest', { requestId })
    } else {
      await session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
    }
  }

  session.on<PausedRequest>('Fetch.requestPaused', (paused) => {
    // A request whose page has gone can no longer be answered.
    answer(paused).catch(() => {})
  })
  await session.send('Fetch.enable', {
    patterns: [{ urlPattern: '*', resourceType: 'Document', requestStage: 'Request' }],
  })
}
