import type { DesktopMediaFile, DesktopYoutubeBridge } from '@kavrix/desktop-bridge'

import type { AttachmentTrace, LocalAttachment } from '../local-attachment.ts'
import { prepareLocalPreviews, readLocalPreview } from '../preview/local-preview.ts'
import type { AttachmentStore } from './attachment-store.ts'
import { createLinkDownloads } from './link-downloads.ts'
import { createPreviewReads } from './preview-reads.ts'
import { registrationFailureOf } from './registration-failure.ts'
import { createUploadCopies, type MediaLibrary } from './upload-copies.ts'

export type AttachmentHost = { media: MediaLibrary; youtube: DesktopYoutubeBridge }

const REGISTERING = { kind: 'registering', fraction: null } as const

/** Takes files and links through registration or download, preview and upload copy. */
export function createAttachmentJobs(
  store: AttachmentStore,
  { media: library, youtube }: AttachmentHost,
  readPreview = readLocalPreview,
) {
  const reads = createPreviewReads(store, readPreview)
  const copies = createUploadCopies(store, library)
  const downloads = createLinkDownloads(store, youtube, (id, media) => void finish(id, media))

  async function finish(id: string, media: DesktopMediaFile): Promise<void> {
    if (store.find(id) && (await reads.makeReady(id, media))) await copies.prepare(id, media)
  }

  /** One file a call: a file that the library cannot take fails the whole call. */
  async function register(id: string, mark: string): Promise<void> {
    const stopListening = library.onProcessing((event) => {
      if (event.stage === 'registering' && mark && event.mark === mark)
        store.setStatus(id, { kind: event.stage, fraction: event.fraction })
    })
    let reason: unknown
    const [media] = await library.registerMarked(mark ? [mark] : []).catch((error: unknown) => {
      console.error('The desktop library did not take a local file', error)
      reason = error
      return []
    })
    stopListening()
    if (media) await finish(id, media)
    else store.setStatus(id, { kind: 'failed', code: registrationFailureOf(reason) })
  }

  /** All are marked at once, so that each can be found again as soon as possible. */
  async function attach(ids: readonly string[], files: readonly File[]): Promise<void> {
    const marks: string[] = await library.mark(files).catch(() => [])
    for (const [index, id] of ids.entries()) {
      const mark = marks[index] ?? ''
      store.update(id, { mark })
      if (store.find(id)) void register(id, mark)
    }
  }

  async function findAgain(id: string, { hash, link, mark }: AttachmentTrace): Promise<void> {
    const media = hash && (await library.locate(hash).catch(() => null))
    if (media) await finish(id, media)
    else if (link) await downloads.start(id, link)
    else if (!mark) store.setStatus(id, { kind: 'failed', code: 'not-taken' })
    else if (store.find(id)) await register(id, mark)
  }

  function remove({ id, mark, status }: LocalAttachment): void {
    if (status.kind === 'registering' && mark) void library.stopWaiting(mark)
    copies.cancel(id)
    downloads.cancel(id)
    reads.stop(id)
    store.remove(id)
  }

  return {
    remove,
    attachFiles(files: readonly File[], owner?: string): void {
      const ids = files.map(({ name: title }) => {
        const id = crypto.randomUUID()
        store.add({ id, owner, source: 'file', title, link: null, status: REGISTERING })
        return id
      })
      void attach(ids, files)
      prepareLocalPreviews()
    },
    attachLink(link: string, title: string | null, owner?: string): string {
      const id = crypto.randomUUID()
      store.add({ id, owner, source: 'youtube', title, link, status: REGISTERING })
      void downloads.start(id, link)
      prepareLocalPreviews()
      return id
    },
    /** All are in the store again at once, so that another crash loses none. */
    restore(traces: readonly AttachmentTrace[], owner?: string): void {
      for (const trace of traces.toReversed()) {
        const id = crypto.randomUUID()
        const { source, title, link, mark, hash: earlierHash } = trace
        store.add({ id, owner, source, title, link, mark, earlierHash, status: REGISTERING })
        void findAgain(id, trace)
      }
    },
    retry({ id, link, status }: LocalAttachment, chooseCookies: boolean): void {
      if (status.kind !== 'ready') {
        if (link) void downloads.retry(id, link, chooseCookies)
      } else if (status.uploadCopy.kind === 'failed') void copies.prepare(id, status.media)
      else void reads.rereadPoster(id, status.media)
    },
    dispose: () => store.list().forEach(remove),
  }
}
