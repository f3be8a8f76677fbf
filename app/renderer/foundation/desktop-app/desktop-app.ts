/*
 * Gives React components one view of their host: a bare flag in a web page, or the flag together
 * with the desktop's features. createDesktopApp builds the desktop form from the bridge, the
 * context carries the form a provider puts in, and useDesktopApp reads it. Checking isDesktopApp
 * narrows the type, so the other members can be reached only after that check.
 */
import type {
  DesktopAuthBridge,
  DesktopMediaBridge,
  DesktopTwitchBridge,
  DesktopYoutubeBridge,
} from '@kavrix/desktop-bridge'
import { createContext, useContext } from 'react'

import { openWebPage, requireDesktopBridge } from '../desktop/index.ts'
import { type LocalExportFiles, localExportFiles } from './local-export-files.ts'

/** How screens see the desktop host; outside the desktop application there is only the flag. */
export type DesktopApp =
  | { isDesktopApp: false }
  | {
      isDesktopApp: true
      /** Opens a path of the service's website in the system browser. */
      openWebPage: (path: string) => Promise<void>
      media: DesktopMediaBridge
      exportFiles: LocalExportFiles
      youtube: DesktopYoutubeBridge
      twitch: DesktopTwitchBridge
      googleAuthorization: GoogleAuthorization
    }

export type GoogleAuthorization = {
  isAvailable: () => boolean
  authorize: DesktopAuthBridge['authorizeGoogle']
  cancel: () => Promise<void>
}

export const WEB_PAGE_APP: DesktopApp = { isDesktopApp: false }

/**
 * Components without a provider above them get the web page form, even inside the desktop
 * application.
 */
export const DesktopAppContext = createContext<DesktopApp>(WEB_PAGE_APP)

export function useDesktopApp(): DesktopApp {
  return useContext(DesktopAppContext)
}

/**
 * Asks for the bridge at once, so call it only where the desktop host is present.
 */
export function createDesktopApp(): DesktopApp {
  const { youtube, twitch } = requireDesktopBridge()
  return {
    isDesktopApp: true,
    openWebPage,
    media: localMedia(),
    exportFiles: localExportFiles(),
    youtube: {
      // Each call is made on the bridge's own object, so its methods keep their receiver when a
      // screen passes these functions around.
      download: (request) => youtube.download(request),
      cancel: (jobId) => youtube.cancel(jobId),
      onProgress: (listener) => youtube.onProgress(listener),
      pickCookiesFile: () => youtube.pickCookiesFile(),
    },
    twitch: {
      download: (request) => twitch.download(request),
      cancel: (jobId) => twitch.cancel(jobId),
      onProgress: (listener) => twitch.onProgress(listener),
    },
    googleAuthorization: {
      // Looked up at each call, so the answer is the bridge's current one and not that of the
      // moment the object was built.
      isAvailable: () => requireDesktopBridge().auth.canSignInWithGoogle,
      authorize: (request) => requireDesktopBridge().auth.authorizeGoogle(request),
      cancel: () => requireDesktopBridge().auth.cancelGoogleAuthorization(),
    },
  }
}

function localMedia(): DesktopMediaBridge {
  return requireDesktopBridge().media
}
