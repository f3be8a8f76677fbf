/*
 * Turns whatever a download threw into a failure code and a message. The code is chosen by error
 * class, and the message comes from the error itself, also for a cancelled job.
 */
import type {
  DesktopLinkDownloadFailure,
  DesktopLinkDownloadFailureCode,
} from '@kavrix/desktop-bridge'
import {
  failureMessageOf,
  FfmpegFailedError,
  FfprobeFailedError,
  ProcessAbortedError,
  YoutubePrivateVideoError,
  YoutubeSignInRequiredError,
  YoutubeUnavailableError,
} from '@kavrix/desktop-media'

const codeOf = (error: unknown, isCancelled: boolean): DesktopLinkDownloadFailureCode => {
  // Comes first because an abort can surface as other errors, such as one from ffmpeg, which would
  // otherwise count as a failed conversion.
  if (isCancelled || error instanceof ProcessAbortedError) return 'cancelled'
  if (error instanceof YoutubeSignInRequiredError) return 'sign-in-required'
  if (error instanceof YoutubePrivateVideoError) return 'private-video'
  if (error instanceof YoutubeUnavailableError) return 'unavailable'
  const isConversionFailure =
    error instanceof FfmpegFailedError || error instanceof FfprobeFailedError
  // Errors of no known class, thrown values that are no errors included, end up as
  // `download-failed`.
  return isConversionFailure ? 'transcode-failed' : 'download-failed'
}

export const videoLinkFailureOf = (
  error: unknown,
  isCancelled: boolean,
): DesktopLinkDownloadFailure => ({
  code: codeOf(error, isCancelled),
  message: failureMessageOf(error),
})
