/**
 * Describes media files on disk, the progress of work on them and the copies made for upload. A
 * hash of the content identifies a file, and ties a copy to its original. The list of kinds exists
 * at run time, and the type is derived from it, so a new kind is added in one place.
 */
export const DESKTOP_MEDIA_KINDS = ['video', 'image', 'gif', 'audio'] as const

export type DesktopMediaKind = (typeof DESKTOP_MEDIA_KINDS)[number]

export type DesktopMediaFile = {
  /** xxHash128 of the whole content, 32 lower-case hexadecimal digits. */
  hash: string
  name: string
  path: string
  sizeBytes: number
  mimeType: string
  kind: DesktopMediaKind
  url: string
  /** Of the picked file, when this is what it was converted to. */
  sourceName?: string
}

export type DesktopUploadCopyOrigin = {
  hash: string
  name: string
  isOnDisk: boolean
}

/**
 * A file that is still being registered is known by its path, since the hash needs the whole
 * content; an upload copy is reported by hash.
 */
export type DesktopMediaProcessing =
  | {
      path: string
      name: string
      fraction: number
      stage: 'registering'
      /** Of a file that came from the page. */
      mark?: string | undefined
    }
  | { hash: string; name: string; fraction: number; stage: 'upload-copy' }

export type DesktopUploadCopyOriginal = {
  hash: string
  width: number
  height: number
  fps: number
  sizeBytes: number
}

export type DesktopUploadCopy = {
  hash: string
  url: string
  sizeBytes: number
  mimeType: string
  width: number
  height: number
  original: DesktopUploadCopyOriginal
}

export type DesktopUploadCopyFailureCode =
  | 'not-a-video'
  | 'not-registered'
  | 'cancelled'
  | 'ffmpeg-missing'
  | 'transcode-failed'

export type DesktopUploadCopyFailure = { code: DesktopUploadCopyFailureCode; message: string }

export type DesktopUploadSource =
  | { kind: 'copy'; copy: DesktopUploadCopy }
  | { kind: 'original'; file: DesktopMediaFile }
  | { kind: 'failed'; failure: DesktopUploadCopyFailure }
