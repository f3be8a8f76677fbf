import type { DesktopMediaFile } from '@kavrix/desktop-bridge'

import { initialUploadCopy, type LocalPreview } from '../local-attachment.ts'
import type { readLocalPreview } from '../preview/local-preview.ts'
import type { AttachmentStore } from './attachment-store.ts'

/** One read of poster and duration at a time for each attachment. */
export function createPreviewReads(store: AttachmentStore, readPreview: typeof readLocalPreview) {
  const running = new Map<string, AbortController>()

  function stop(id: string): void {
    running.get(id)?.abort()
    running.delete(id)
  }

  async function read(
    id: string,
    media: DesktopMediaFile,
    complaint: string,
  ): Promise<LocalPreview | 'failed' | 'stopped'> {
    stop(id)
    const controller = new AbortController()
    const { signal } = controller
    running.set(id, controller)
    const outcome = await readPreview(media, { signal }).catch((error: unknown) => {
      if (!signal.aborted) console.error(complaint, error)
      return 'failed' as const
    })
    if (signal.aborted) return 'stopped'
    running.delete(id)
    return outcome
  }

  return {
    stop,
    /** Answers whether the attachment became ready. */
    async makeReady(id: string, media: DesktopMediaFile): Promise<boolean> {
      store.setStatus(id, { kind: 'reading', media })
      const preview = await read(id, media, 'A local video could not be read for its preview')
      if (preview === 'failed') store.setStatus(id, { kind: 'failed', code: 'unreadable' })
      if (typeof preview === 'string') return false
      const uploadCopy = initialUploadCopy(media)
      store.setStatus(id, { kind: 'ready', media, preview, isRereadingPoster: false, uploadCopy })
      return true
    },
    async rereadPoster(id: string, media: DesktopMediaFile): Promise<void> {
      store.updateReady(id, { isRereadingPoster: true })
      const preview = await read(id, media, "A local video's poster could not be read again")
      if (preview === 'stopped') return
      store.updateReady(id, { isRereadingPoster: false, ...(preview !== 'failed' && { preview }) })
    },
  }
}
