import type { DebuggingSession } from '../chromium/index.ts'
import { createListeners } from '../listeners.ts'
import type { DesktopWindow } from '../platform.ts'

/** A page that crashes again so soon would go on crashing. */
const RECOVERY_MILLISECONDS = 60_000

/** In the place of a page that has crashed, the browser would show one of its own. */
export const reloadCrashedPage = (
  session: DebuggingSession,
  emptyPage: string,
): DesktopWindow['onRepeatedCrash'] => {
  const repeatedCrash = createListeners<[]>()
  let lastReload = -Infinity
  session.on('Inspector.targetCrashed', () => {
    const now = performance.now()
    if (now - lastReload < RECOVERY_MILLISECONDS) {
      session.send('Page.navigate', { url: emptyPage }).catch(() => {})
      repeatedCrash.call()
      return
    }
    lastReload = now
    session.send('Page.reload').catch(() => {})
  })
  return repeatedCrash.add
}
