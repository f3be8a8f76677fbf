/*
 * Assembles the intake of an open editor: one upload list, one media event subscription, and the
 * cloud, stock and optional local uploads built on them. Files and recordings go to the local
 * library when storage is local and to the cloud otherwise, while received media always take the
 * cloud path. Listed work reports through the shared list, which callers watch by snapshot and
 * subscription. Disposal ends the list before the event stream that running work may still listen
 * to.
 */
import type { Domain, StockAsset } from '../../foundation/api/index.ts'
import type { MediaStorage } from '../../foundation/desktop-app/index.ts'
import { createCloudUploads, type ReceivedMedia } from './cloud-uploads.ts'
import { createLocalLibraryUploads } from './local-library-uploads.ts'
import { subscribeMediaEvents } from './media-events.ts'
import { importStockAsset } from './stock-import.ts'
import { createUploadList, type IntakeUpload, leaveToList } from './upload-list.ts'
import { checkUpload, type ImportMedia, type UploadKind } from './upload-rules.ts'

export type ComputerFiles =
  | { kind: 'unavailable' }
  | { kind: 'available'; pick: (kinds: readonly UploadKind[]) => Promise<void> }

/** The one way of new media into an open editor. */
export type MediaIntake = {
  projectId: string
  computerFiles: ComputerFiles
  getSnapshot: () => readonly IntakeUpload[]
  subscribe: (listener: () => void) => () => void
  /** Throws, before anything starts, when one of the files cannot be taken. */
  upload: (files: readonly File[]) => void
  /** Takes what the page recorded, cut if it is given so, and gives the id of the document's media. */
  record: (file: File, cut?: Promise<File>) => Promise<string>
  receive: (media: ReceivedMedia) => void
  importStock: (asset: StockAsset) => Promise<string>
  retry: (id: string) => void
  cancel: (id: string) => Promise<void>
  dispose: () => void
}

export type MediaIntakeOptions = {
  storage: MediaStorage
  domain: Domain
  projectId: string
  importMedia: ImportMedia
}

export function createMediaIntake({ storage, ...options }: MediaIntakeOptions): MediaIntake {
  const { domain, projectId, importMedia } = options
  const list = createUploadList()
  const events = subscribeMediaEvents(domain)
  const cloud = createCloudUploads({ ...options, events, list })
  const stock = importStockAsset({ ...options, events })
  const local =
    storage.kind === 'local'
      ? createLocalLibraryUploads({ library: storage.library, importMedia, list })
      : undefined
  // Cloud uploads are created even with a local library, because `receive` uses them in both
  // cases.
  const { start } = local ?? cloud

  return {
    projectId,
    computerFiles: local ? { kind: 'available', pick: local.pick } : { kind: 'unavailable' },
    getSnapshot: list.getSnapshot,
    subscribe: list.subscribe,
    upload(files) {
      // The whole batch is checked before the first start, so one bad file among five leaves
      // nothing half taken.
      files.forEach(checkUpload)
      for (const file of files) leaveToList(start(file))
    },
    // Being async turns a synchronous throw from `start` into a rejection, and without a cut the
    // recorded file itself is used.
    record: async (file, cut = Promise.resolve(file)) => start(file, cut),
    receive: (media) => leaveToList(cloud.receive(media)),
    importStock: stock.importStock,
    retry(id) {
      const entry = list.find(id)
      // An unknown or still running entry is left alone, so a repeated retry cannot start the same
      // work twice.
      if (entry?.upload.status !== 'failed') return
      list.remove(entry)
      leaveToList(entry.restart())
    },
    async cancel(id) {
      const entry = list.find(id)
      if (!entry) return
      // The aborted signal tells the list's `track` that the coming rejection is a cancel, so it
      // neither logs it nor marks it failed.
      entry.abort.abort()
      list.remove(entry)
      // The entry has already left the list here, so a failing clean-up reaches only the caller of
      // `cancel`.
      await entry.discard?.()
    },
    dispose() {
      list.dispose()
      stock.dispose()
      cloud.dispose()
      events.dispose()
    },
  }
}
