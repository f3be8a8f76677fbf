/*
 * Turns the current app into a choice of media storage: the desktop app's own library, or the
 * cloud.
 */
import type { DesktopMediaBridge } from '@kavrix/desktop-bridge'
import { useMemo } from 'react'

import { useDesktopApp } from './desktop-app.ts'

/** Where the media lie that the person adds. */
export type MediaStorage = { kind: 'cloud' } | { kind: 'local'; library: DesktopMediaBridge }

export function usePlatformMediaStorage(): MediaStorage {
  const app = useDesktopApp()
  // The same object comes back until `app` changes, so it can stand in dependency lists.
  return useMemo(
    () => (app.isDesktopApp ? { kind: 'local', library: app.media } : { kind: 'cloud' }),
    [app],
  )
}
