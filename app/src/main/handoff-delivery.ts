/*
 * Bridges the gap between a code's arrival and a page's readiness. Both `attach` and `deliver`
 * store their part and then try `flush`, so either may come first.
 */
import type { WindowContents } from '@kavrix/desktop-shell'

import { IPC_CHANNELS } from '../shared/ipc-channels.ts'

/** Holds the newest sign-in code until a page can take it, and sends it once. */
export type HandoffDelivery = {
  attach(contents: WindowContents): void
  deliver(code: string): void
}

export const createHandoffDelivery = (): HandoffDelivery => {
  let target: WindowContents | undefined
  let pendingCode: string | undefined

  const flush = (): void => {
    if (!target || target.isDestroyed() || target.isLoading() || pendingCode === undefined) return
    target.send(IPC_CHANNELS.authHandoff, pendingCode)
    // Cleared so that a reload does not send it again.
    pendingCode = undefined
  }

  return {
    attach(contents) {
      target = contents
      contents.onFinishedLoading(flush)
      // Covers a page that had already finished loading.
      flush()
    },
    deliver(code) {
      pendingCode = code
      flush()
    },
  }
}
