export { BinaryUnavailableError } from './binary-errors.ts'
export { convertToEngineMp4 } from './conversion/convert-to-engine-mp4.ts'
export { failureMessageOf } from './desktop-media-error.ts'
export { enginePreparation } from './conversion/engine-preparation.ts'
export { FfmpegFailedError, FfprobeFailedError } from './processes/ffmpeg-errors.ts'
export { displayedFrameSize } from './probing/frame-size.ts'
export { makeUploadCopy } from './upload-copy/make-upload-copy.ts'
export { PARTIAL_ENDING, partialPathOf } from './processes/partial-file.ts'
export { probeMedia } from './probing/probe-media.ts'
export { ProcessAbortedError, ProcessStartError } from './processes/process-errors.ts'
export { resolveFfmpeg, resolveFfprobe } from './resolve-binaries.ts'
export { FfmpegMissingError, UploadCopyCancelledError } from './upload-copy/upload-copy-errors.ts'
export { isUploadCopyCurrent } from './upload-copy/upload-copy-frame-size.ts'
export { downloadLinkedVideo } from './linked-videos/download-linked-video.ts'
export { createTurns } from './processes/turns.ts'
export { ensureYtDlp, updateYtDlp } from './linked-videos/ensure-yt-dlp.ts'
export type { DownloadedLinkedVideo, LinkedVideoInfo } from './linked-videos/linked-video-info.ts'
export {
  YoutubePrivateVideoError,
  YoutubeSignInRequiredError,
  YoutubeUnavailableError,
} from './linked-videos/youtube-errors.ts'
export type { InstalledYtDlp, YtDlpInstallOptions } from './linked-videos/yt-dlp-installation.ts'
export type { YtDlpProgress } from './linked-videos/yt-dlp-output-line.ts'
