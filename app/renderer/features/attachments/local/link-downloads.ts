import type {
  DesktopLinkDownloadOutcome,
  DesktopMediaFile,
  DesktopYoutubeBridge,
} from '@kavrix/desktop-bridge'

import type { AttachmentStore } from './attachment-store.ts'

/** Downloads of YouTube links to this computer. A chosen cookies file serves all later ones. */
export function createLinkDownloads(
  store: AttachmentStore,
  youtube: DesktopYoutubeBridge,
  onDownloaded: (id: string, media: DesktopMediaFile) => void,
) {
  let cookiesFile: string | undefined

  function settle(id: string, outcome: DesktopLinkDownloadOutcome): void {
    if (outcome.kind === 'downloaded') {
      const title = outcome.info.title.trim()
      if (title) store.update(id, { title })
      onDownloaded(id, { ...outcome.media, mimeType: 'video/mp4', kind: 'video' })
    } else if (outcome.failure.code === 'cancelled') {
      store.remove(id)
    } else {
      console.error('A video link could not be downloaded', outcome.failure)
      store.setStatus(id, { kind: 'failed', code: outcome.failure.code })
    }
  }

  async function start(id: string, url: string): Promise<void> {
    const jobId = crypto.randomUUID()
    // The person may have removed it.
    if (!store.find(id)) return
    store.setStatus(id, { kind: 'downloading', jobId, progress: null })
    const stopListening = youtube.onProgress((progress) => store.showDownloadProgress(id, progress))
    const outcome = await youtube
      .download({ jobId, url, ...(cookiesFile && { cookiesFile }) })
      .catch((error: Error): DesktopLinkDownloadOutcome => ({
        kind: 'failed',
        jobId,
        failure: { code: 'download-failed', message: error.message },
      }))
    stopListening()
    settle(id, outcome)
  }

  return {
    start,
    async retry(id: string, link: string, chooseCookies: boolean): Promise<void> {
      if (chooseCookies) {
        const chosen = await youtube.pickCookiesFile().catch((error: unknown) => {
          console.error('A cookies file could not be chosen', error)
        })
        if (!chosen) return
        cookiesFile = chosen
      }
      if (store.find(id)?.status.kind !== 'failed') return
      await start(id, link)
    },
    cancel(id: string): void {
      const status = store.find(id)?.status
      if (status?.kind !== 'downloading') return
      youtube.cancel(status.jobId).catch((error: unknown) => {
        console.error('The download of a video link could not be cancelled', error)
      })
    },
  }
}
