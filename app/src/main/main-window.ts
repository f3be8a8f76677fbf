/*
 * Opens the main window and attaches its behaviour before the page loads, so that the rules for
 * navigation, the question before closing and the way out of repeated crashes hold from the first
 * load on. The window stays hidden until it reports that it is ready. The load itself is not
 * awaited, and its failure is only logged.
 */
import type { DesktopPlatform, DesktopWindow, SystemShell } from '@kavrix/desktop-shell'

import { APP_ORIGIN } from '../shared/app-origin.ts'
import { askBeforeClosingOverUnsavedWork } from './close-question.ts'
import { openHomeAfterRepeatedCrash } from './crashed-page.ts'

const WINDOW_SIZE = { width: 1440, height: 900, minimumWidth: 1024, minimumHeight: 680 }

/** The page's own background, so that opening the window doesn't flash. */
const BACKGROUND_COLOR = '#f7fafc'

const isAppUrl = (url: string): boolean => url.startsWith(`${APP_ORIGIN}/`)

const isWebUrl = (url: string): boolean => /^https?:\/\//i.test(url)

const openInBrowser = async (shell: SystemShell, url: string): Promise<void> => {
  // Other schemes, such as `mailto:` or `file:`, end here without a message.
  if (!isWebUrl(url)) return
  try {
    await shell.openExternal(url)
  } catch (error) {
    console.error('Could not open the link in the browser', url, error)
  }
}

const keepNavigationInsideTheApp = (shell: SystemShell, window: DesktopWindow): void => {
  window.contents.onNavigation(({ url, isRedirect }) => {
    if (isAppUrl(url)) return 'allow'
    // Cancelled either way, but only an address that was not reached by a redirect goes on to the
    // browser.
    if (!isRedirect) void openInBrowser(shell, url)
    return 'cancel'
  })
  window.contents.onNewWindowRequest((url) => void openInBrowser(shell, url))
}

export const createMainWindow = async (
  platform: DesktopPlatform,
  bridgeScript: string,
): Promise<DesktopWindow> => {
  const window = await platform.openWindow({
    ...WINDOW_SIZE,
    backgroundColor: BACKGROUND_COLOR,
    title: 'Kavrix',
    bridgeScript,
  })
  keepNavigationInsideTheApp(platform.shell, window)
  askBeforeClosingOverUnsavedWork(platform, window)
  openHomeAfterRepeatedCrash(platform, window)
  const stopWaiting = window.onReadyToShow(() => {
    // Unsubscribing makes this happen once; a later event doesn't show the window again.
    stopWaiting()
    window.show()
  })
  window.load(`${APP_ORIGIN}/`).catch((error: unknown) => {
    console.error('Could not load the Kavrix renderer', error)
  })
  return window
}
