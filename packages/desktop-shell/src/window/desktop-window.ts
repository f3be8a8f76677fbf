import { randomBytes } from 'node:crypto'
import { readFile } from 'node:fs/promises'

import type { Chromium } from '../chromium/chromium-process.ts'
import type { DebuggingSession } from '../chromium/debugging-connection.ts'
import type { IncomingBytes } from '../page/incoming-bytes.ts'
import { BYTES_PATH, type LocalServer } from '../page/local-server.ts'
import type { PageAddresses } from '../page/page-addresses.ts'
import { startInPage } from '../page/page-script.ts'
import type { DesktopWindow, MessageEvent, NavigationTarget, WindowOptions } from '../platform.ts'
import { createListeners } from './listeners.ts'
import { followPageFrames } from './page-frames.ts'
import { connectPageMessages } from './page-messages.ts'
import { interceptRequests } from './request-interception.ts'

export type DesktopWindowOptions = WindowOptions & {
  id: number
  chromium: Chromium
  server: LocalServer
  addresses: PageAddresses
  incomingBytes: IncomingBytes
  servicesOfPage: readonly string[]
  synchronousAnswers: Record<string, unknown>
  invoke(channel: string, event: MessageEvent, args: readonly unknown[]): Promise<unknown>
}

type Target = { targetId: string; type: string; url: string }

const firstPageOf = (browser: DebuggingSession): Promise<Target> =>
  new Promise((resolve, reject) => {
    const stop = browser.on<{ targetInfo: Target }>('Target.targetCreated', ({ targetInfo }) => {
      if (targetInfo.type !== 'page') return
      stop()
      resolve(targetInfo)
    })
    browser.send('Target.setDiscoverTargets', { discover: true }).catch(reject)
  })

const pageScriptOf = async (
  { bridgeScript, synchronousAnswers }: DesktopWindowOptions,
  names: { bindingName: string; receiverName: string },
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

export type ClosableWindow = DesktopWindow & {
  /** False when the page stays open after all. */
  requestClose(): Promise<boolean>
}

export const openDesktopWindow = async (options: DesktopWindowOptions): Promise<ClosableWindow> => {
  const { chromium, addresses } = options
  const { connection } = chromium
  const { targetId } = await firstPageOf(connection)
  const { sessionId } = await connection.send<{ sessionId: string }>('Target.attachToTarget', {
    targetId,
    flatten: true,
  })
  const session = connection.session(sessionId)

  const closed = createListeners<[]>()
  const readyToShow = createListeners<[]>()
  const finishedLoading = createListeners<[]>()
  const navigation = createListeners<[NavigationTarget], 'allow' | 'cancel'>()
  const newWindowRequest = createListeners<[string]>()
  let isClosed = false
  let isLoading = true

  const decideNavigation = (target: NavigationTarget): 'allow' | 'cancel' =>
    navigation.call(target).includes('cancel') ? 'cancel' : 'allow'

  const secret = randomBytes(12).toString('hex')
  const names = { bindingName: `send${secret}`, receiverName: `receive${secret}` }
  const frames = followPageFrames(session, targetId)
  const messages = connectPageMessages({
    session,
    frames,
    addresses,
    incomingBytes: options.incomingBytes,
    ...names,
    invoke: (channel, senderFrame, args) =>
      options.invoke(channel, { senderFrame, contents: window.contents }, args),
    navigate(url) {
      if (decideNavigation({ url, isRedirect: false }) === 'allow') void window.load(url)
    },
    requestWindow: (url) => void newWindowRequest.call(url),
  })

  const window: ClosableWindow = {
    contents: {
      id: options.id,
      send: messages.send,
      isDestroyed: () => isClosed,
      isLoading: () => isLoading,
      onFinishedLoading: finishedLoading.add,
      onNavigation: navigation.add,
      onNewWindowRequest: newWindowRequest.add,
    },
    async load(url) {
      isLoading = true
      const { errorText } = await session.send<{ errorText?: string }>('Page.navigate', {
        url: addresses.toBrowser(url),
      })
      if (errorText) throw new Error(`${url} could not be loaded: ${errorText}`)
    },
    show() {},
    focus: () => void session.send('Page.bringToFront').catch(() => {}),
    restore() {},
    isMinimized: () => false,
    close: () => void session.send('Page.close').catch(() => {}),
    async requestClose() {
      window.close()
      await chromium.ended
      return true
    },
    onReadyToShow: readyToShow.add,
    onClosed: closed.add,
    onUnloadRefused: () => () => {},
  }

  session.on('Page.loadEventFired', () => {
    isLoading = false
    finishedLoading.call()
  })
  void chromium.ended.then(() => {
    isClosed = true
    closed.call()
  })

  await Promise.all([
    session.send('Page.enable'),
    session.send('Runtime.enable'),
    session.send('Runtime.addBinding', { name: names.bindingName }),
    session.send('Page.addScriptToEvaluateOnNewDocument', {
      source: await pageScriptOf(options, names),
    }),
    session.send('Network.setCookie', {
      ...options.server.accessCookie,
      url: addresses.pageOrigin,
      httpOnly: true,
      sameSite: 'Strict',
    }),
    interceptRequests({
      session,
      addresses,
      decideNavigation,
      mainFrame: targetId,
      servicesOfPage: options.servicesOfPage,
    }),
  ])
  return window
}
