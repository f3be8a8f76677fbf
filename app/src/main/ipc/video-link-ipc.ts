/*
 * Registers the channels through which a page downloads video links, one set for YouTube and one
 * for Twitch. Both go through a shared function that validates the request, hands it to
 * `downloads`, sends progress to the window that asked and returns the outcome. They differ in
 * their schemas: each takes only links of its own service, and YouTube's also takes a cookies file
 * if it was picked through the dialog beforehand.
 */
import type { DesktopLinkDownloadRequest } from '@kavrix/desktop-bridge'
import { z } from 'zod'

import { IPC_CHANNELS, type IpcChannel } from '../../shared/ipc-channels.ts'
import { isTwitchRecordingUrl, isYoutubeUrl } from '../video-links/index.ts'
import type { VideoLinkDownloads } from '../video-links/index.ts'
import type { IpcContext } from './ipc-context.ts'
import { NO_ARGUMENTS } from './trusted-handling.ts'

const COOKIES_DIALOG_OPTIONS = {
  filters: [{ name: 'Netscape cookies', extensions: ['txt'] }],
  allowsSeveral: false,
}

type VideoLinkChannels = { download: IpcChannel; cancel: IpcChannel; progress: IpcChannel }

const jobIdSchema = z.uuid()

const registerVideoLinkIpc = (
  { handleTrusted, explainFullDisk }: IpcContext,
  downloads: VideoLinkDownloads,
  channels: VideoLinkChannels,
  requestSchema: z.ZodType<DesktopLinkDownloadRequest>,
): void => {
  handleTrusted(channels.download, z.tuple([requestSchema]), async ([request], { contents }) => {
    const outcome = await downloads.download(request, (progress) => {
      // A download can outlast its window; progress is then dropped while the download goes on.
      if (!contents.isDestroyed()) contents.send(channels.progress, progress)
    })
    // A failure is an ordinary outcome here, not a rejection, so the page receives it too.
    if (outcome.kind === 'failed') explainFullDisk(contents, outcome.failure.message)
    return outcome
  })
  handleTrusted(channels.cancel, z.tuple([jobIdSchema]), ([jobId]) => downloads.cancel(jobId))
}

export const registerYoutubeIpc = (context: IpcContext, downloads: VideoLinkDownloads): void => {
  // Kept in memory and never emptied: a picked path serves later downloads as well, but has to be
  // picked again after a restart.
  const pickedCookiesFiles = new Set<string>()

  // The check reads the set at each request, so a file picked after registration counts at once.
  // The path must be the very string that the dialog returned.
  const requestSchema = z.object({
    jobId: jobIdSchema,
    url: z.string().refine(isYoutubeUrl, 'Only YouTube links can be downloaded'),
    cookiesFile: z
      .string()
      .refine(
        (path) => pickedCookiesFiles.has(path),
        'The cookies file was not picked in this session',
      )
      .optional(),
  })
  const channels = {
    download: IPC_CHANNELS.youtubeDownload,
    cancel: IPC_CHANNELS.youtubeCancel,
    progress: IPC_CHANNELS.youtubeProgress,
  }
  registerVideoLinkIpc(context, downloads, channels, requestSchema)
  context.handleTrusted(
    IPC_CHANNELS.youtubePickCookiesFile,
    NO_ARGUMENTS,
    async (_none, { contents }) => {
      const [path] = await context.dialogs.openFiles(contents, COOKIES_DIALOG_OPTIONS)
      // An empty selection adds nothing to the set.
      if (path === undefined) return null
      pickedCookiesFiles.add(path)
      return path
    },
  )
}

export const registerTwitchIpc = (context: IpcContext, downloads: VideoLinkDownloads): void => {
  const requestSchema = z.object({
    jobId: jobIdSchema,
    url: z.string().refine(isTwitchRecordingUrl, 'Only Twitch videos and clips can be downloaded'),
  })
  const channels = {
    download: IPC_CHANNELS.twitchDownload,
    cancel: IPC_CHANNELS.twitchCancel,
    progress: IPC_CHANNELS.twitchProgress,
  }
  registerVideoLinkIpc(context, downloads, channels, requestSchema)
}
