/*
 * Describes a download from a link, from its request through its progress to its outcome. The
 * jobId runs through all three, so that reports of several downloads can be told apart.
 */
import type { DesktopMediaFile } from './media.ts'

export type DesktopLinkDownloadRequest = {
  jobId: string
  url: string
  /** A path that the cookies-file picker gave in this run; for YouTube only. */
  cookiesFile?: string
}

export type DesktopLinkDownloadPhase =
  | 'preparing'
  | 'video'
  | 'audio'
  | 'merge'
  | 'transcoding'
  | 'registering'

/**
 * Only the job and its phase are certain; a reader must manage without a fraction, sizes, speed or
 * title.
 */
export type DesktopLinkDownloadProgress = {
  jobId: string
  phase: DesktopLinkDownloadPhase
  fraction?: number
  downloadedBytes?: number
  totalBytes?: number
  bytesPerSecond?: number
  etaSeconds?: number
  title?: string
}

export type DesktopLinkedVideoInfo = {
  id: string
  title: string
  durationSeconds?: number
  uploader?: string
  thumbnailUrl?: string
}

export type DesktopLinkDownloadFailureCode =
  | 'cancelled'
  | 'sign-in-required'
  | 'private-video'
  | 'unavailable'
  | 'transcode-failed'
  | 'download-failed'

export type DesktopLinkDownloadFailure = { code: DesktopLinkDownloadFailureCode; message: string }

/**
 * Cancelling has no kind of its own: it is a failure with the code 'cancelled'.
 */
export type DesktopLinkDownloadOutcome =
  | {
      kind: 'downloaded'
      jobId: string
      media: DesktopMediaFile
      info: DesktopLinkedVideoInfo
    }
  | { kind: 'failed'; jobId: string; failure: DesktopLinkDownloadFailure }
