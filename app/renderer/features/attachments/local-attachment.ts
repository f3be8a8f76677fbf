import type {
  DesktopLinkDownloadFailureCode,
  DesktopLinkDownloadProgress,
  DesktopMediaFile,
} from '@kavrix/desktop-bridge'

export type MissingPosterCode = 'decoder-stalled' | 'preview-timed-out'

export type LocalPreview = {
  durationSeconds: number | null
  posterUrl: string | null
  missingPosterCode: MissingPosterCode | null
}

export type UploadCopyFailureCode = 'original-missing' | 'copy-failed' | 'copy-unavailable'

export type UploadCopyState =
  | { kind: 'preparing'; fraction: number | null }
  | {
      kind: 'prepared'
      bytes: { url: string; mimeType: string }
      /** Null when the registered file itself is uploaded. */
      lightCopySizeBytes: number | null
    }
  | { kind: 'failed'; code: UploadCopyFailureCode }

export type AttachmentFailureCode =
  | DesktopLinkDownloadFailureCode
  | 'not-registered'
  | 'original-missing'
  | 'damaged'
  | 'disk-full'
  | 'not-taken'
  | 'unreadable'

/** Why a video cannot be sent, whichever step it failed in. */
export type AttachmentProblem = AttachmentFailureCode | UploadCopyFailureCode

export type ReadyAttachmentState = {
  kind: 'ready'
  media: DesktopMediaFile
  preview: LocalPreview
  isRereadingPoster: boolean
  uploadCopy: UploadCopyState
}

export type LocalAttachmentState =
  | { kind: 'registering'; fraction: number | null }
  | { kind: 'downloading'; jobId: string; progress: DesktopLinkDownloadProgress | null }
  | { kind: 'reading'; media: DesktopMediaFile }
  | ReadyAttachmentState
  | { kind: 'failed'; code: AttachmentFailureCode }

/** A video that stays on this computer until the message that carries it is sent. */
export type LocalAttachment = {
  id: string
  source: 'file' | 'youtube'
  title: string | null
  link: string | null
  /** Leads the desktop library to the file. */
  mark?: string
  /** Under which an earlier page knew the video in the desktop library. */
  earlierHash?: string | null
  /** The conversation that will send it; absent while it belongs to the home composer. */
  owner?: string
  isSent?: boolean
  /** The upload that its file has become. */
  itemId?: string
  /** It failed, and the others that were sent with it went without it. */
  isLeftBehind?: boolean
  status: LocalAttachmentState
}

export type ReadyAttachment = LocalAttachment & { status: ReadyAttachmentState }

/** What leads back to an attachment's video after the page has ended. */
export type AttachmentTrace = Pick<LocalAttachment, 'source' | 'title' | 'link' | 'mark'> & {
  /** Null until the desktop library has the video. */
  hash: string | null
}

export function attachmentTraceOf(attachment: LocalAttachment): AttachmentTrace {
  const { source, title, link, mark, earlierHash = null, status } = attachment
  return { source, title, link, mark, hash: 'media' in status ? status.media.hash : earlierHash }
}

function isAttachmentReady(attachment: LocalAttachment): attachment is ReadyAttachment {
  return attachment.status.kind === 'ready'
}

export function isAttachmentPreparing({ status }: LocalAttachment): boolean {
  if (status.kind === 'ready') return status.uploadCopy.kind === 'preparing'
  return status.kind !== 'failed'
}

/** Nothing leads back to its file yet: it would be lost with the page. */
export function isAttachmentFleeting(attachment: LocalAttachment): boolean {
  const { source, mark, earlierHash, status } = attachment
  return source === 'file' && mark === undefined && !earlierHash && status.kind === 'registering'
}

export function isAttachmentFailed({ status }: LocalAttachment): boolean {
  return (status.kind === 'ready' ? status.uploadCopy : status).kind === 'failed'
}

const LINK_RETRY_CODES: AttachmentProblem[] = ['unavailable', 'download-failed', 'transcode-failed']

/** Whether the same once more may help, without anything that the person has to do first. */
export function canRetryProblem(
  code: AttachmentProblem,
  source: LocalAttachment['source'],
): boolean {
  return code === 'copy-failed' || (source !== 'file' && LINK_RETRY_CODES.includes(code))
}

export function canRetryAttachment({ status, source }: LocalAttachment): boolean {
  const step = status.kind === 'ready' ? status.uploadCopy : status
  return step.kind === 'failed' && canRetryProblem(step.code, source)
}

export function isAttachmentSendable(
  attachment: LocalAttachment,
): attachment is ReadyAttachment & { owner: string } {
  return (
    attachment.owner !== undefined &&
    isAttachmentReady(attachment) &&
    attachment.status.uploadCopy.kind === 'prepared'
  )
}

export function uploadOfOriginal({ url, mimeType }: DesktopMediaFile): UploadCopyState {
  return { kind: 'prepared', bytes: { url, mimeType }, lightCopySizeBytes: null }
}

export function initialUploadCopy(media: DesktopMediaFile): UploadCopyState {
  return media.kind === 'video' ? { kind: 'preparing', fraction: null } : uploadOfOriginal(media)
}

function splitName(name: string): { base: string; extension: string } {
  const dot = name.lastIndexOf('.') > 0 ? name.lastIndexOf('.') : name.length
  return { base: name.slice(0, dot), extension: name.slice(dot) }
}

/** The stored file may be a converted one, which has another ending and a name of its own. */
export function storedFileName(fileName: string, stored: DesktopMediaFile): string {
  return splitName(fileName).base + splitName(stored.name).extension
}

export function attachmentFileName({ source, title, status }: ReadyAttachment): string {
  if (title === null) return status.media.name
  if (source === 'file') return storedFileName(title, status.media)
  return title + splitName(status.media.name).extension
}
