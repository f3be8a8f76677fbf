import type { DebuggingConnection } from '../chromium/index.ts'

type Target = { targetId: string; type: string }

const close = async (browser: DebuggingConnection, targetId: string): Promise<void> => {
  const { sessionId } = await browser.send<{ sessionId: string }>('Target.attachToTarget', {
    targetId,
    flatten: true,
  })
  // A debugger may hold new windows at their start. One that closes then would leave the page that
  // opened it held for ever.
  await browser.session(sessionId).send('Runtime.runIfWaitingForDebugger')
  await browser.send('Target.closeTarget', { targetId })
}

/** The browser can still open windows, by its menus and keys or for a page. They close at once. */
export const closeStrayWindows = (browser: DebuggingConnection, ownTarget: string): void => {
  browser.on<{ targetInfo: Target }>('Target.targetCreated', ({ targetInfo }) => {
    const { targetId, type } = targetInfo
    if (type !== 'page' || targetId === ownTarget) return
    // It may close by itself meanwhile.
    close(browser, targetId).catch(() => {})
  })
}
