/*
 * Builds the services of the main process and connects them to the page through two scheme
 * handlers and the IPC channels. The media library is the shared part: link downloads use its
 * registry, the media scheme gets its registry and upload copies, and the media channels get the
 * whole of it. What is created first is passed on to the handlers registered after it, and the
 * returned object lets the caller stop running jobs.
 */
import { join } from 'node:path'

import type { DesktopPlatform } from '@kavrix/desktop-shell'

import { APP_SCHEME, MEDIA_SCHEME } from '../shared/app-origin.ts'
import { createAppProtocolHandler } from './app-scheme/app-protocol.ts'
import { rendererDirectory } from './app-scheme/renderer-directory.ts'
import { type DesktopConfig, googleDesktopClientOf } from './desktop-config.ts'
import { createGoogleSignIn } from './google-sign-in/index.ts'
import {
  createIpcContext,
  registerAppIpc,
  registerAuthIpc,
  registerExportIpc,
  registerMediaIpc,
  registerShellIpc,
  registerTwitchIpc,
  registerUpdatesIpc,
  registerYoutubeIpc,
} from './ipc/index.ts'
import { libraryDirectories } from './library-directories.ts'
import {
  createConvertedMedia,
  createMediaLibrary,
  createMediaProtocolHandler,
  createRecordings,
  type ExportFiles,
} from './media-library/index.ts'
import type { OutsideAddresses } from './outside-addresses.ts'
import type { AppUpdates } from './updates/index.ts'
import { startVideoLinkDownloads } from './video-links/index.ts'

export type ServiceOptions = {
  config: DesktopConfig
  addresses: OutsideAddresses
  exportFiles: ExportFiles
  updates: AppUpdates
  focusApp(): void
  /** From now on, the system hands the application's links to this instance. */
  claimDeepLinks(): Promise<void>
}

export type Services = {
  /** Signals every running job to end. */
  cancelAll(): void
}

export const startServices = (
  platform: DesktopPlatform,
  { config, addresses, exportFiles, updates, focusApp, claimDeepLinks }: ServiceOptions,
): Services => {
  const { application, schemes, shell } = platform
  const userDataDirectory = application.pathOf('user-data')
  const library = createMediaLibrary(userDataDirectory)
  const directories = libraryDirectories(application)
  const { youtube, twitch } = startVideoLinkDownloads(library.registry, directories, {
    dir: join(userDataDirectory, 'bin'),
    platform: process.platform,
    arch: process.arch,
    fetch,
    now: () => new Date(),
    codeHostUrl: addresses.codeHostUrl,
  })
  const convertedMedia = createConvertedMedia(directories.converted)
  const recordings = createRecordings(directories.recordings)
  // Not awaited: the start goes on while leftovers are removed, and a failure is logged rather
  // than left as an unhandled rejection.
  recordings.removeCutOff().catch((error: unknown) => {
    console.error('Could not remove what is left of cut-off recordings', error)
  })

  const appHandler = createAppProtocolHandler({
    rendererDirectory: rendererDirectory(application),
    config,
  })
  schemes.handle(APP_SCHEME, appHandler)
  schemes.handle(MEDIA_SCHEME, createMediaProtocolHandler(library.registry, library.uploadCopies))

  // The method openExternal is passed without its object, so it must not rely on this.
  const googleSignIn = createGoogleSignIn({
    client: googleDesktopClientOf(config),
    authorizationUrl: addresses.googleAuthorizationUrl,
    tokenUrl: addresses.googleTokenUrl,
    openBrowser: shell.openExternal,
    focusApp,
  })
  // One context serves all groups of channels. Nothing here is awaited, so every register call has
  // been made when the function returns.
  const ipc = createIpcContext(platform)
  registerAppIpc(ipc)
  registerMediaIpc(ipc, library, convertedMedia, recordings)
  registerYoutubeIpc(ipc, youtube)
  registerTwitchIpc(ipc, twitch)
  registerExportIpc(ipc, exportFiles)
  registerShellIpc(ipc, config)
  registerUpdatesIpc(ipc, updates)
  registerAuthIpc(ipc, config, googleSignIn, claimDeepLinks)

  return {
    // Signals downloads and upload copies without waiting for them to end. Converted media and
    // recordings are not among what it cancels.
    cancelAll() {
      youtube.cancelAll()
      twitch.cancelAll()
      library.uploadSources.cancelAll()
    },
  }
}
