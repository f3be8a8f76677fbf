/*
 * Builds the object through which the page reaches the main process. Most members are plain
 * requests on a channel of their own that resolve with the reply, and events come through
 * subscriptions. The platform, the version and whether Google sign-in is available are read once
 * while the bridge is built, so they are plain values for the page. Sign-in codes take a path of
 * their own, since they may arrive before the page listens.
 */
import {
  DESKTOP_PLATFORMS,
  type DesktopBridge,
  type DesktopMediaFile,
  type DesktopPlatform,
} from '@kavrix/desktop-bridge'
import type { BridgeRuntime } from '@kavrix/desktop-shell'

import { IPC_CHANNELS } from '../shared/ipc-channels.ts'
import { subscribeToChannel } from './channel-subscription.ts'
import { createHandoffListeners } from './handoff-listeners.ts'
import { sendRecording } from './send-recording.ts'

const isDesktopPlatform = (platform: string): platform is DesktopPlatform =>
  DESKTOP_PLATFORMS.some((known) => known === platform)

/**
 * Throws on a system that is not in DESKTOP_PLATFORMS, so no bridge comes into being there.
 */
const platformOf = ({ platform }: BridgeRuntime): DesktopPlatform => {
  if (!isDesktopPlatform(platform)) throw new Error(`Kavrix does not run on ${platform}`)
  return platform
}

/**
 * Each `request(channel)` below takes its argument and reply types from the DesktopBridge member
 * it fills. The cast checks nothing at run time, so a channel put on the wrong member would go
 * unnoticed by the compiler.
 */
export const createDesktopBridge = (runtime: BridgeRuntime): DesktopBridge => {
  // The main process validates the arguments and answers with the contract's records.
  const request =
    <Arguments extends unknown[], Reply>(channel: string) =>
    (...args: Arguments): Promise<Reply> =>
      runtime.invoke(channel, ...args) as Promise<Reply>

  const mark = request<[readonly File[]], string[]>(IPC_CHANNELS.mediaMark)
  const registerMarked = request<[readonly string[]], DesktopMediaFile[]>(
    IPC_CHANNELS.mediaRegister,
  )

  // One receiver is attached while the bridge is built, before the page can subscribe. With a
  // plain channel subscription, a code that comes earlier would be lost.
  const handoffs = createHandoffListeners()
  runtime.on(IPC_CHANNELS.authHandoff, (code) => {
    // Anything but a string is dropped here, so listeners and the store of early codes hold
    // strings only.
    if (typeof code === 'string') handoffs.receive(code)
  })
  const platform = platformOf(runtime)
  // Asked synchronously because the bridge holds the version itself and not a promise of it. An
  // answer that is no string becomes an empty one.
  const version = runtime.sendSynchronously(IPC_CHANNELS.appVersion)

  return {
    platform,
    appVersion: typeof version === 'string' ? version : '',
    media: {
      pick: request(IPC_CHANNELS.mediaPick),
      mark,
      // Marks come back as a list in which an empty string stands for a file that cannot be
      // registered. `['first', '', 'third']` goes on as `['first', 'third']`, so the marks no
      // longer line up with the files by index.
      register: async (files) => registerMarked((await mark(files)).filter(Boolean)),
      registerMarked,
      stopWaiting: request(IPC_CHANNELS.mediaStopWaiting),
      saveRecording: (file) => sendRecording(runtime, file),
      locate: request(IPC_CHANNELS.mediaLocate),
      originOfUploadCopy: request(IPC_CHANNELS.mediaOriginOfUploadCopy),
      list: request(IPC_CHANNELS.mediaList),
      forget: request(IPC_CHANNELS.mediaForget),
      uploadSource: request(IPC_CHANNELS.mediaUploadSource),
      cancelUploadSource: request(IPC_CHANNELS.mediaCancelUploadSource),
      onProcessing: subscribeToChannel(runtime, IPC_CHANNELS.mediaProcessing),
    },
    exportFiles: {
      create: request(IPC_CHANNELS.exportCreate),
      createInDownloads: request(IPC_CHANNELS.exportCreateInDownloads),
      write: request(IPC_CHANNELS.exportWrite),
      close: request(IPC_CHANNELS.exportClose),
      abort: request(IPC_CHANNELS.exportAbort),
      reveal: request(IPC_CHANNELS.exportReveal),
    },
    auth: {
      openSignIn: request(IPC_CHANNELS.authOpenSignIn),
      onHandoff: handoffs.subscribe,
      canSignInWithGoogle:
        runtime.sendSynchronously(IPC_CHANNELS.authGoogleSignInAvailable) === true,
      signInWithGoogle: request(IPC_CHANNELS.authGoogleSignIn),
      cancelGoogleSignIn: request(IPC_CHANNELS.authGoogleSignInCancel),
      authorizeGoogle: request(IPC_CHANNELS.authGoogleAuthorize),
      cancelGoogleAuthorization: request(IPC_CHANNELS.authGoogleAuthorizationCancel),
    },
    youtube: {
      download: request(IPC_CHANNELS.youtubeDownload),
      cancel: request(IPC_CHANNELS.youtubeCancel),
      onProgress: subscribeToChannel(runtime, IPC_CHANNELS.youtubeProgress),
      pickCookiesFile: request(IPC_CHANNELS.youtubePickCookiesFile),
    },
    twitch: {
      download: request(IPC_CHANNELS.twitchDownload),
      cancel: request(IPC_CHANNELS.twitchCancel),
      onProgress: subscribeToChannel(runtime, IPC_CHANNELS.twitchProgress),
    },
    shell: { openWebPage: request(IPC_CHANNELS.shellOpenWebPage) },
    updates: {
      current: request(IPC_CHANNELS.updatesCurrent),
      onChange: subscribeToChannel(runtime, IPC_CHANNELS.updatesChange),
      continueWithoutWaiting: request(IPC_CHANNELS.updatesContinueWithoutWaiting),
      retry: request(IPC_CHANNELS.updatesRetry),
      restartToInstall: request(IPC_CHANNELS.updatesRestartToInstall),
    },
  }
}
