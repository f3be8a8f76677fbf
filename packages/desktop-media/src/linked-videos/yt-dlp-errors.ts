/*
 * Errors for the ways in which getting or running yt-dlp fails: no build for the platform, no
 * usable release, or a failed run. Each has a literal `code`, and two keep the values behind their
 * message as fields.
 */
import { DesktopMediaError } from '../desktop-media-error.ts'

export class UnsupportedPlatformError extends DesktopMediaError {
  readonly name = 'UnsupportedPlatformError'
  readonly code = 'unsupported-platform'
  readonly platform: string
  readonly arch: string

  constructor(platform: string, arch: string) {
    super(`yt-dlp has no release asset for ${platform}-${arch}`)
    this.platform = platform
    this.arch = arch
  }
}

export class YtDlpReleaseUnavailableError extends DesktopMediaError {
  readonly name = 'YtDlpReleaseUnavailableError'
  readonly code = 'yt-dlp-release-unavailable'
}

export class YtDlpFailedError extends DesktopMediaError {
  readonly name = 'YtDlpFailedError'
  readonly code = 'yt-dlp-failed'
  /**
   * Null is what Node reports when a signal ended the process; the message then reads `exited with
   * null`.
   */
  readonly exitCode: number | null
  readonly stderrTail: string

  constructor(exitCode: number | null, stderrTail: string) {
    super(`yt-dlp exited with ${exitCode}: ${stderrTail}`)
    this.exitCode = exitCode
    this.stderrTail = stderrTail
  }
}
