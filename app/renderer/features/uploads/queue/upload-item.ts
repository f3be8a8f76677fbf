/**
 * Defines what the screen knows about an upload and sorts failure codes into kinds. The state is a
 * union over status, so byte counts and speed exist only while uploading, and a failure names the
 * stage it happened in, because uploading and transcoding are retried in different ways.
 */
export type UploadState =
  | { status: 'hashing'; progress: number }
  | { status: 'registering' }
  | {
      status: 'uploading'
      progress: number
      sentBytes: number
      bytesPerSecond: number
      isReconnecting: boolean
    }
  | { status: 'completing' }
  | { status: 'uploaded' }
  | { status: 'processing' }
  | { status: 'ready' }
  | { status: 'failed'; code: string; stage: 'upload' | 'transcoding' }

export type UploadItem = {
  id: string
  file: File
  contentHash: string | null
  mediaId: string | null
  state: UploadState
}

export type UploadFailureKind = 'unsupported-type' | 'unreadable' | 'too-large' | 'retryable'

/** The page's own refusal of a file, before anything was sent. */
export const UNSUPPORTED_TYPE = 'unsupported_type'

const FAILURE_KINDS = new Map<string, UploadFailureKind>([
  [UNSUPPORTED_TYPE, 'unsupported-type'],
  ['UnsupportedMediaContentTypeException', 'unsupported-type'],
  ['NO_MEDIA_STREAM', 'unreadable'],
  ['UNSUPPORTED_CODEC', 'unreadable'],
  ['UNDECODABLE', 'unreadable'],
  ['MediaSizeOutOfRangeException', 'too-large'],
])

/**
 * A code missing from the table counts as retryable, so 'unknown' and 'session_expired' both do.
 */
export function classifyUploadErrorCode(code: string): UploadFailureKind {
  return FAILURE_KINDS.get(code) ?? 'retryable'
}
