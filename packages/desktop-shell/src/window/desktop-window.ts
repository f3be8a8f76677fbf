/*
 * Joins the first page of a browser, reached through a debugging session, to the window object
 * that the application works with. The helpers for frames, loading, messages, unloading and
 * navigation listen to this session, and what they learn reaches the application through listeners
 * and two flags, one for a page that has gone and one for its visibility. Navigations asked for by
 * the page script, the unload guard and paused requests share one decision. The helpers are
 * connected before the page's events are enabled, and the navigation guard comes last.
 */
import { attachToFirstPage, type Chromium, type DebuggingSession } from '../chromium/index.ts'
import type { HeldWindow } from '../display/index.ts'
import { createListeners } from '../listeners.ts'
import {
  createPropertyNames,
  type IncomingBytes,
  type LocalServer,
  type PageAddresses,
  readInjectedScript,
  START_PATH,
} from '../page/index.ts'
import type { DesktopWindow, MessageEvent, NavigationTarget, WindowOptions } from '../platform.ts'
import { reloadCrashedPage } from './crashed-page.ts'
import { endLingeringBrowser } from './lingering-browser.ts'
import { guardNavigation } from './navigation-guard.ts'
import { followPageFrames } from './page-frames.ts'
import { createPageLoader } from './page-loader.ts'
import { connectPageMessages } from './page-messages.ts'
import { closeStrayWindows } from './stray-windows.ts'
import { guardUnload } from './unload-guard.ts'
import { createWindowFrame } from './window-frame.ts'

export type DesktopWindowOptions = WindowOptions & {
  id: number
  chromium: Chromium
  held: HeldWindow | undefined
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

/** Turns the browser's first window into one of the application's. */
export const openDesktopWindow = async (options: DesktopWindowOptions): Promise<OpenWindow> => {
  const { chromium, addresses, server } = options
  const { session, targetId: mainFrame } = await attachToFirstPage(chromium)

  const closed = createListeners<[]>()
  const navigation = createListeners<[NavigationTarget], 'allow' | 'cancel'>()
  const newWindowRequest = createListeners<[string]>()
  let isPageGone = false
  let isVisible = true

  // A single 'cancel' among the listeners' answers stops the navigation, whatever the others say.
  const decideNavigation = (target: NavigationTarget): 'allow' | 'cancel' =>
    navigation.call(target).includes('cancel') ? 'cancel' : 'allow'

  // The message connection and the injected script must get the same names. With different ones,
  // neither side would hear the other.
  const names = createPropertyNames()
  const frames = followPageFrames(session, mainFrame)
  const frame = createWindowFrame(session, options, options.held)
  const { load, isLoading, onFinishedLoading, onPageReplaced, onReadyToShow } = createPageLoader({
    session,
    mainFrame,
    frames,
    addresses,
  })
  const messages = connectPageMessages({
    ...names,
    session,
    frames,
    addresses,
    incomingBytes: options.incomingBytes,
    // The window is declared further down. These callbacks may use it because the binding through
    // which the page calls them is added after it exists.
    invoke: (channel, senderFrame, args) =>
      options.invoke(channel, { senderFrame, contents: window.contents }, args),
    navigate(url) {
      // Asking before loading keeps a refused link from becoming a failed load, which would be
      // logged as an error.
      if (decideNavigation({ url, isRedirect: false }) === 'cancel') return
      load(url).catch((error: unknown) => console.error('Could not follow a link', error))
    },
    requestWindow: (url) => void newWindowRequest.call(url),
    noteVisibility(isPageVisible) {
      isVisible = isPageVisible
    },
    leaveFullScreen: () => void frame.leaveFullScreen().catch(() => {}),
    close: () => window.close(),
  })
  const unload = guardUnload({
    session,
    mainFrame,
    closed: chromium.ended.then(() => {
      // Set before the listeners run, so that they already find the contents destroyed.
      isPageGone = true
      closed.call()
    }),
    endBrowser: chromium.kill,
    // The guard knows the browser's form of an address, while the application decides about its
    // own form.
    mayNavigate: (url) =>
      decideNavigation({ url: addresses.fromBrowser(url), isRedirect: false }) === 'allow',
  })
  // The page can go before the browser has ended. It counts as destroyed from then on, but the
  // closed listeners wait for the end of the browser.
  chromium.connection.on<{ targetId: string }>('Target.targetDestroyed', ({ targetId }) => {
    if (targetId === mainFrame) isPageGone = true
  })
  closeStrayWindows(chromium.connection, mainFrame)
  endLingeringBrowser(chromium, mainFrame)
  // After a repeated crash the window falls back to the start document, which the page loader does
  // not count as a page of the application.
  const onRepeatedCrash = reloadCrashedPage(session, addresses.pageOrigin + START_PATH)
  // Requests that went past the page script.
  session.on<{ url: string }>('Page.windowOpen', ({ url }) => void newWindowRequest.call(url))

  const window: OpenWindow = {
    session,
    contents: {
      id: options.id,
      send: messages.send,
      isDestroyed: () => isPageGone,
      isLoading,
      onFinishedLoading,
      onPageReplaced,
      onNavigation: navigation.add,
      onNewWindowRequest: newWindowRequest.add,
    },
    load,
    // These three return nothing, so a command that fails, for instance because the window is
    // going, is dropped and does not become an unhandled rejection.
    show: () => void frame.show().catch(() => {}),
    focus: () => void session.send('Page.bringToFront').catch(() => {}),
    restore: () => void frame.restore().catch(() => {}),
    // Follows what the page last told about its visibility. Until the first message the window
    // counts as not minimized.
    isMinimized: () => !isVisible,
    close: () => void unload.requestClose(),
    requestClose: unload.requestClose,
    onReadyToShow,
    onClosed: closed.add,
    onRepeatedCrash,
    onUnloadRefused: unload.onRefused,
  }

  const injectedScript = await readInjectedScript({
    ...names,
    bridgeScript: options.bridgeScript,
    synchronousAnswers: options.synchronousAnswers,
  })
  // Left unawaited on purpose: the navigation guard holds documents until all of this is done and
  // fails them if any part fails. The injected script runs just in documents created after it was
  // added, so a page that loaded earlier would have no bridge.
  const prepared = Promise.all([
    session.send('Page.enable'),
    session.send('Page.setLifecycleEventsEnabled', { enabled: true }),
    session.send('Runtime.enable'),
    session.send('Runtime.addBinding', { name: names.bindingName }),
    session.send('Page.addScriptToEvaluateOnNewDocument', { source: injectedScript }),
    session.send('Network.setCookie', {
      ...server.accessCookie,
      url: addresses.pageOrigin,
      httpOnly: true,
      sameSite: 'Strict',
    }),
  ])
  // Once this returns, requests for documents are being held, so the first load of the caller
  // already passes the guard.
  await guardNavigation({ session, addresses, decideNavigation, mainFrame, prepared })
  return window
}
