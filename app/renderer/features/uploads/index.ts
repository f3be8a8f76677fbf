export { filesFromDataTransfer, type FileWithHandle } from './files/file-handles.ts'
export { isRecordAtHand } from './files/file-of-record.ts'
export { readLibraryFile } from './files/library-file.ts'
export {
  bytesToMegabytes,
  probeLocalFileFacts,
  trackLocalMediaAdded,
} from './files/local-media-tracking.ts'
export {
  isAcceptedImageOrMediaFile,
  isAcceptedResourceFile,
  isAcceptedVideoFile,
  isVideoFile,
  isVisualMediaFile,
  MEDIA_ACCEPT,
  MEDIA_FORMATS_LABEL,
  RESOURCE_ACCEPT,
  VIDEO_ACCEPT,
  VIDEO_FORMATS_LABEL,
  VISUAL_MEDIA_ACCEPT,
} from './files/media-formats.ts'
export { registerRecordedDuration } from './files/recorded-duration.ts'
export { sanitizeFileName } from './files/sanitize-file-name.ts'
export { probeDurationMsOrNull, probeVideoMetadata } from './files/video-probe.ts'
export { captureVideoThumbnail } from './files/video-thumbnail.ts'
export { HiddenFileInput } from './hidden-file-input.tsx'
export { mediaQueryOptions, useMediaRecord, useRetryTranscoding } from './media-record-query.ts'
export { createMediaUploadQueue, type MediaUploadQueue } from './queue/media-upload-queue.ts'
export type { PendingUploadRecord } from './queue/pending-upload-store.ts'
export {
  classifyUploadErrorCode,
  type UploadFailureKind,
  type UploadItem,
  type UploadState,
} from './queue/upload-item.ts'
export { type MediaUploads, useMediaUploads } from './use-media-uploads.ts'
export { createFileHasher } from './queue/file-hasher.ts'
