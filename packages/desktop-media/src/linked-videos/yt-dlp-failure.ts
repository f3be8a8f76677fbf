/*
 * Turns a failed yt-dlp run into the most telling error by searching its `ERROR:` lines for known
 * phrases. The groups are tried in a fixed order, and a run that matches none becomes
 * `YtDlpFailedError`.
 */
import type { DesktopMediaError } from '../desktop-media-error.ts'
import { stderrTail } from '../processes/stderr-tail.ts'
import {
  YoutubePrivateVideoError,
  YoutubeSignInRequiredError,
  YoutubeUnavailableError,
} from './youtube-errors.ts'
import { YtDlpFailedError } from './yt-dlp-errors.ts'

/**
 * Phrases in these lists must be lower case, because they are compared with lower-cased text.
 */
const PRIVATE_VIDEO = ['private video', 'this video is private']

const SIGN_IN_REQUIRED = [
  'sign in to confirm',
  '--cookies for the authentication',
  'members-only content',
  'login required',
]

const UNAVAILABLE = [
  'video unavailable',
  'this video is unavailable',
  'this video is not available',
  'has been removed',
  'no longer available',
  'account associated with this video has been terminated',
]

/**
 * Warnings are dropped here, so `WARNING: Video unavailable in this format` does not count as an
 * unavailable video.
 */
const errorLinesOf = (stderr: string): string =>
  stderr
    .split('\n')
    .filter((line) => line.startsWith('ERROR:'))
    .join('\n')

/** A private video also asks to sign in, so the order of the questions matters. */
export const classifyYtDlpFailure = (
  exitCode: number | null,
  stderr: string,
): DesktopMediaError => {
  const errors = errorLinesOf(stderr)
  const text = errors.toLowerCase()
  const saysOneOf = (phrases: readonly string[]): boolean =>
    phrases.some((phrase) => text.includes(phrase))
  if (saysOneOf(PRIVATE_VIDEO)) return new YoutubePrivateVideoError(errors)
  if (saysOneOf(SIGN_IN_REQUIRED)) return new YoutubeSignInRequiredError(errors)
  if (saysOneOf(UNAVAILABLE)) return new YoutubeUnavailableError(errors)
  // Uses the whole stderr, not just `errors`, which may be empty at this point.
  return new YtDlpFailedError(exitCode, stderrTail(stderr))
}
