import type { DesktopPlatform } from '@kavrix/desktop-shell'

import { createTrustedHandling, type HandleTrusted } from './trusted-handling.ts'

/** What a group of channels may use besides its own service. */
export type IpcContext = Pick<
  DesktopPlatform,
  'application' | 'dialogs' | 'messages' | 'shell' | 'windows'
> & { handleTrusted: HandleTrusted }

export const createIpcContext = (platform: DesktopPlatform): IpcContext => ({
  ...platform,
  handleTrusted: createTrustedHandling(platform.messages),
})
