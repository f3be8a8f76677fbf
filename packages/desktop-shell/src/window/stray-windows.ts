import type { DebuggingSession } from '../chromium/debugging-connection.ts'

type Target = { targetId: string; type: string; url: string; openerId?: string }

const isWebAddress = (url: string): boolean => /^https?:/.test(url)

/**
 * The browser can still open windows by itself, by a menu or a key of its own. They close at once;
 * an address that the page asked for is reported.
 */
export const closeStrayWindows = (
  browser: DebuggingSession,
  ownTarget: string,
  report: (url: string) => void,
): void => {
  browser.on<{ targetInfo: Target }>('Target.targetCreated', ({ targetInfo }) => {
    const { targetId, type, url } = targetInfo
    if (type !== 'page' || targetId === ownTarget) return
    if (isWebAddress(url)) report(url)
    browser.send('Target.closeTarget', { targetId }).catch(() => {})
  })
}
