/*
 * Asks the system to hand deep links to this application, naming the entry script when it runs
 * unpackaged; a failed registration becomes a warning, not a rejection.
 */
import type { Application } from '@kavrix/desktop-shell'

import { DEEP_LINK_SCHEME } from '../shared/app-origin.ts'

export const registerAsDeepLinkHandler = async (
  application: Application,
  entryScript: string,
): Promise<void> => {
  const isRegistered = await application
    .registerAsHandlerOf(DEEP_LINK_SCHEME, application.isPackaged ? undefined : entryScript)
    .catch(() => false)
  if (!isRegistered) console.warn('Could not register Kavrix as the kavrix:// handler')
}
