import type { DebuggingSession } from '../chromium/index.ts'

type Target = { targetId: string; type: string }

/** The browser can still open windows, by its menus and keys or for a page. They close at once. */
export const closeStrayWindows = (browser: DebuggingSession, ownTarget: string): void => {
  browser.on<{ targetInfo: Target }>('Target.targetCreated', ({ targetInfo }) => {
    const { targetId, type } = targetInfo
    if (type !== 'page' || targetId === ownTarget) return
    browser.send('Target.closeTarget', { targetId }).catch(() => {})
  })
}
