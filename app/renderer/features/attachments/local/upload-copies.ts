import type {
  DesktopMediaBridge,
  DesktopMediaFile,
  DesktopUploadCopyFailureCode,
  DesktopUploadSource,
} from '@kavrix/desktop-bridge'

import {
  type UploadCopyFailureCode,
  type UploadCopyState,
  uploadOfOriginal,
} from '../local-attachment.ts'
import type { AttachmentStore } from './attachment-store.ts'

const COPY_FAILURES: Record<DesktopUploadCopyFailureCode, UploadCopyFailureCode> = {
  'not-registered': 'original-missing',
  'not-a-video': 'copy-failed',
  'ffmpeg-missing': 'copy-unavailable',
  'transcode-failed': 'copy-failed',
  cancelled: 'copy-failed',
}

export type MediaLibrary = Pick<
  DesktopMediaBridge,
  | 'mark'
  | 'registerMarked'
  | 'stopWaiting'
  | 'locate'
  | 'onProcessing'
  | 'uploadSource'
  | 'cancelUploadSource'
>

/** The light copies of videos, which upload much faster than the videos themselves. */
export function createUploadCopies(store: AttachmentStore, library: MediaLibrary) {
  return {
    async prepare(id: string, media: DesktopMediaFile): Promise<void> {
      if (media.kind !== 'video') return
      const show = (uploadCopy: UploadCopyState) => store.updateReady(id, { uploadCopy })
      show({ kind: 'preparing', fraction: null })
      const stopListening = library.onProcessing((event) => {
        if (event.stage !== 'upload-copy' || event.hash !== media.hash) return
        show({ kind: 'preparing', fraction: event.fraction })
      })
      try {
        show(uploadCopyStateOf(await library.uploadSource(media.hash), media))
      } catch (error) {
        console.error(`The light upload copy of ${media.name} could not be asked for`, error)
        show({ kind: 'failed', code: 'copy-failed' })
      } finally {
        stopListening()
      }
    },

    cancel(id: string): void {
      const status = store.find(id)?.status
      if (status?.kind !== 'ready' || status.uploadCopy.kind !== 'preparing') return
      const { hash } = status.media
      // The same video attached twice shares one job.
      const isShared = store
        .list()
        .some(
          (other) =>
            other.id !== id && other.status.kind === 'ready' && other.status.media.hash === hash,
        )
      if (isShared) return
      library.cancelUploadSource(hash).catch((error: unknown) => {
        console.error('The light upload copy of a local video could not be cancelled', error)
      })
    },
  }
}

function uploadCopyStateOf(source: DesktopUploadSource, media: DesktopMediaFile): UploadCopyState {
  if (source.kind === 'original') return uploadOfOriginal(source.file)
  if (source.kind === 'copy') {
    const { url, mimeType, sizeBytes } = source.copy
    return { kind: 'prepared', bytes: { url, mimeType }, lightCopySizeBytes: sizeBytes }
  }
  const { code, message } = source.failure
  if (code !== 'cancelled') {
    console.error(
      `The light upload copy of ${media.name} could not be prepared (${code}): ${message}`,
    )
  }
  return { kind: 'failed', code: COPY_FAILURES[code] }
}
