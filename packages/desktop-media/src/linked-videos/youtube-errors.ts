/*
 * Gives three kinds of failed YouTube download their own class, each with a fixed `code` to tell
 * them apart by instead of the message.
 */
import { DesktopMediaError } from '../desktop-media-error.ts'

export class YoutubeSignInRequiredError extends DesktopMediaError {
  readonly name = 'YoutubeSignInRequiredError'
  readonly code = 'youtube-sign-in-required'
}

export class YoutubePrivateVideoError extends DesktopMediaError {
  readonly name = 'YoutubePrivateVideoError'
  readonly code = 'youtube-private-video'
}

export class YoutubeUnavailableError extends DesktopMediaError {
  readonly name = 'YoutubeUnavailableError'
  readonly code = 'youtube-unavailable'
}
