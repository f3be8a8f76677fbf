import type { Chromium } from '../chromium/index.ts'

/** Long enough for a browser that still writes down what its page has stored. */
const PATIENCE_MILLISECONDS = 30_000

/** The browser ends with its window. One that hangs on its way out would hold the application. */
export const endLingeringBrowser = ({ connection, kill }: Chromium, ownTarget: string): void => {
  connection.on<{ targetId: string }>('Target.targetDestroyed', ({ targetId }) => {
    if (targetId === ownTarget) setTimeout(kill, PATIENCE_MILLISECONDS).unref()
  })
}
