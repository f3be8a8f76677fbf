import type { DesktopPlatform, WindowContents } from '@kavrix/desktop-shell'

import { isDiskFull } from '../disk-space.ts'
import { fullDiskNotice } from './left-out-files-notice.ts'
import { createTrustedHandling, type HandleTrusted } from './trusted-handling.ts'

/** What a group of channels may use besides its own service. */
export type IpcContext = Pick<
  DesktopPlatform,
  'application' | 'dialogs' | 'messages' | 'shell' | 'windows'
> & {
  handleTrusted: HandleTrusted
  /** Tells the person if a full disk is the reason for a failure, which no page can know. */
  explainFullDisk: (
    contents: WindowContents,
    reason: unknown,
    leftOut?: readonly string[],
  ) => boolean
}

export const createIpcContext = (platform: DesktopPlatform): IpcContext => {
  const { application, dialogs, messages } = platform
  // People add many files at once, each in a call of its own.
  let isExplaining = false

  return {
    ...platform,
    handleTrusted: createTrustedHandling(messages),
    explainFullDisk(contents, reason, leftOut = []) {
      if (!isDiskFull(reason)) return false
      if (!isExplaining) {
        isExplaining = true
        void dialogs
          .ask(contents, fullDiskNotice(leftOut, application.locale))
          .finally(() => (isExplaining = false))
      }
      return true
    },
  }
}
