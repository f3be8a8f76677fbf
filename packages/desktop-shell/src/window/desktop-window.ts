import { randomBytes } from 'node:crypto'
import { readFile } from 'node:fs/promises'

import type { Chromium } from '../chromium/chromium-process.ts'
import type { DebuggingSession } from '../chromium/debugging-connection.ts'
import type { IncomingBytes } from '../page/incoming-bytes.ts'
import { BYTES_PATH, type LocalServer, START_PATH } from '../page/local-server.ts'
import type { PageAddresses } from '../page/page-addresses.ts'
import { startInPage } from '../page/page-script.ts'
import type { DesktopWindow, MessageEvent, NavigationTarget, WindowOptions } from '../platform.ts'
import { createListeners } from './listeners.ts'
import { guardNavigation } from './navigation-guard.ts'
import { followPageFrames } from './page-frames.ts'
import { connectPageMessages } from './page-messages.ts'
import { closeStrayWindows } from './stray-windows.ts'
import { guardUnload } from './unload-guard.ts'
import { createWindowFrame } from './window-frame.ts'

export type DesktopWindowOptions = WindowOptions & {
  id: number
  chromium: Chromium
  server: LocalServer
  addresses: PageAddresses
  incomingBytes: IncomingBytes
  synchronousAnswers: Record<string, unknown>
  invoke(channel: string, event: MessageEvent, args: readonly unknown[]): Promise<unknown>
}

export type OpenWindow = DesktopWindow & {
  readonly session: DebuggingSession
  /** False when the page stays open after all. */
  requestClose(): Promise<boolean>
}

type Target = { targetId: string; type: string }

const firstPageOf = (browser: DebuggingSession): Promise<Target> =>
  new Promise((resolve, reject) => {
    const stop = browser.on<{ targetInfo: Target }>('Target.targetCreated', ({ targetInfo }) => {
      if (targetInfo.type !== 'page') return
      stop()
      resolve(targetInfo)
    })
    browser.send('Target.setDiscoverTargets', { discover: true }).catch(reject)
  })

type PropertyNames = { bindingName: string; receiverName: string }

const pageScriptOf = async (
  { bridgeScript, synchronousAnswers }: DesktopWindowOptions,
  names: PropertyNames,
): Promise<string> => {
  const settings = JSON.stringify({
    ...names,
    synchronousAnswers,
    bytesPath: BYTES_PATH,
    platform: process.platform,
  })
  return `((desktopShell) => {
if (!desktopShell) return
${await readFile(bridgeScript, 'utf8')}
})((${startInPage.toString()})(window, ${settings}))`
}

const reportFailure = (what: string) => (error: unknown) => console.error(what, error)

export const openDesktopWindow = async (options: DesktopWindowOptions): Promise<OpenWindow> => {
  const { chromium, addresses } = options
  const browser = chromium.connection
  const { targetId } = await firstPageOf(browser)
  const { sessionId } = await browser.send<{ sessionId: string }>('Target.attachToTarget', {
    targetId,
    flatten: true,
  })
  const session = browser.session(sessionId)

  const closed = createListeners<[]>()
  const readyToShow = createListeners<[]>()
  const finishedLoading = createListeners<[]>()
  const navigation = createListeners<[NavigationTarget], 'allow' | 'cancel'>()
  const newWindowRequest = createListeners<[string]>()
  let isClosed = false
  let isLoading = true
  let isVisible = true
  let hasShownPage = false

  const decideNavigation = (target: NavigationTarget): 'allow' | 'cancel' =>
    navigation.call(target).includes('cancel') ? 'cancel' : 'allow'

  const load = async (url: string): Promise<void> => {
    isLoading = true
    const { errorText } = await session.send<{ errorText?: string }>('Page.navigate', {
      url: addresses.toBrowser(url),
    })
    if (errorText) throw new Error(`${url} could not be loaded: ${errorText}`)
  }

  const secret = randomBytes(12).toString('hex')
  const names = { bindingName: `send${secret}`, receiverName: `receive${secret}` }
  const frames = followPageFrames(session, targetId)
  const frame = createWindowFrame(session, options)
  const messages = connectPageMessages({
    ...names,
    session,
    frames,
    addresses,
    incomingBytes: options.incomingBytes,
    invoke: (channel, senderFrame, args) =>
      options.invoke(channel, { senderFrame, contents: window.contents }, args),
    navigate(url) {
      if (decideNavigation({ url, isRedirect: false }) === 'allow') {
        load(url).catch(reportFailure('Could not follow a link'))
      }
    },
    requestWindow: (url) => void newWindowRequest.call(url),
    noteVisibility(isPageVisible) {
      isVisible = isPageVisible
    },
  })
  const ended = chromium.ended.then(() => {
    isClosed = true
    closed.call()
  })
  const unload = guardUnload({
    session,
    mainFrame: targetId,
    closed: ended,
    endBrowser: chromium.kill,
    mayNavigate: (url) =>
      decideNavigation({ url: addresses.fromBrowser(url), isRedirect: false }) === 'allow',
  })
  closeStrayWindows(browser, targetId)
  // Requests that went past the page script.
  session.on<{ url: string }>('Page.windowOpen', ({ url }) => void newWindowRequest.call(url))

  const window: OpenWindow = {
    session,
    contents: {
      id: options.id,
      send: messages.send,
      isDestroyed: () => isClosed,
      isLoading: () => isLoading,
      onFinishedLoading: finishedLoading.add,
      onNavigation: navigation.add,
      onNewWindowRequest: newWindowRequest.add,
    },
    load,
    show: () => void frame.show().catch(() => {}),
    focus: () => void session.send('Page.bringToFront').catch(() => {}),
    restore: () => void frame.restore().catch(() => {}),
    isMinimized: () => !isVisible,
    close: () => void unload.requestClose(),
    requestClose: unload.requestClose,
    onReadyToShow: readyToShow.add,
    onClosed: closed.add,
    onUnloadRefused: unload.onRefused,
  }

  // The start document is no page of the application's.
  const showsPage = (): boolean => !frames.mainUrl()?.endsWith(START_PATH)

  session.on<{ frameId: string }>('Page.frameStartedLoading', ({ frameId }) => {
    if (frameId === targetId) isLoading = true
  })
  // A step inside the document starts loading as well, but brings no load event.
  session.on<{ frameId: string }>('Page.frameStoppedLoading', ({ frameId }) => {
    if (frameId !== targetId || !showsPage()) return
    isLoading = false
    // Going back must not lead to the start document.
    if (!hasShownPage) session.send('Page.resetNavigationHistory').catch(() => {})
    hasShownPage = true
    finishedLoading.call()
  })
  session.on<{ name: string; frameId: string }>('Page.lifecycleEvent', ({ name, frameId }) => {
    if (name === 'firstPaint' && frameId === targetId && showsPage()) readyToShow.call()
  })

  const pageScript = await pageScriptOf(options, names)
  await Promise.all([
    session.send('Page.enable'),
    session.send('Page.setLifecycleEventsEnabled', { enabled: true }),
    session.send('Runtime.enable'),
    session.send('Runtime.addBinding', { name: names.bindingName }),
    session.send('Page.addScriptToEvaluateOnNewDocument', { source: pageScript }),
    session.send('Network.setCookie', {
      ...options.server.accessCookie,
      url: addresses.pageOrigin,
      httpOnly: true,
      sameSite: 'Strict',
    }),
    guardNavigation({ session, addresses, decideNavigation, mainFrame: targetId }),
  ])
  return window
}
