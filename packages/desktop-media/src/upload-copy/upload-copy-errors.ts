import { DesktopMediaError } from '../desktop-media-error.ts'

export class FfmpegMissingError extends DesktopMediaError {
  readonly name = 'FfmpegMissingError'
  readonly code = 'ffmpeg-missing'

  constructor(cause: unknown) {
    super('The bundled ffmpeg could not be started', { cause })
  }
}

export class UploadCopyTranscodeFailedError extends DesktopMediaError {
  readonly name = 'UploadCopyTranscodeFailedError'
  readonly code = 'transcode-failed'
}

export class UploadCopyCancelledError extends DesktopMediaError {
  readonly name = 'UploadCopyCancelledError'
  readonly code = 'cancelled'

  constructor(input: string) {
    super(`The upload copy of ${input} was cancelled`)
  }
}
