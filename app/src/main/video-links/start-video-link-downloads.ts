/*
 * Sets up one download service for YouTube and one for Twitch. They share the registry and the
 * yt-dlp binary, but each has its own folder, running jobs and queue, so `cancelAll` on one leaves
 * the other's jobs alone.
 */
import type { YtDlpInstallOptions } from '@kavrix/desktop-media'

import type { MediaRegistry } from '../media-library/index.ts'
import { createVideoLinkDownloads } from './video-link-downloads.ts'
import type { VideoLinkDownloads } from './video-link-downloads.ts'
import { createYtDlpBinary } from './yt-dlp-binary.ts'

/** One yt-dlp serves both services, so that it is installed and updated once. */
export const startVideoLinkDownloads = (
  registry: MediaRegistry,
  directories: { youtube: string; twitch: string },
  installation: YtDlpInstallOptions,
): { youtube: VideoLinkDownloads; twitch: VideoLinkDownloads } => {
  const ytDlp = createYtDlpBinary(installation)
  return {
    youtube: createVideoLinkDownloads({ ytDlp, registry, directory: directories.youtube }),
    twitch: createVideoLinkDownloads({ ytDlp, registry, directory: directories.twitch }),
  }
}
