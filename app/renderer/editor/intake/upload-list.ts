import type { UploadKind } from './upload-rules.ts'

export type IntakeUpload = {
  id: string
  name: string
  kind: UploadKind
  status: 'uploading' | 'processing' | 'failed'
  /** In percent. */
  progress: number
  /** Made in this page, which may hold the only copy for as long as it is listed. */
  isRecording?: boolean
}

export type UploadEntry = {
  upload: IntakeUpload
  abort: AbortController
  /** Adds a fresh entry for the same input. */
  restart: () => Promise<unknown>
  /** Clears up on the service after a cancel. */
  discard?: () => Promise<void>
}

export type UploadList = ReturnType<typeof createUploadList>

/** The media that are on their way into the document. */
export function createUploadList() {
  const entries = new Map<string, UploadEntry>()
  const listeners = new Set<() => void>()
  let snapshot: readonly IntakeUpload[] = []

  function publish(): void {
    snapshot = [...entries.values()].map(({ upload }) => upload)
    for (const listener of listeners) listener()
  }

  function update(entry: UploadEntry, patch: Partial<IntakeUpload>): void {
    const { status, progress } = entry.upload
    entry.upload = { ...entry.upload, ...patch }
    if (entry.upload.status !== status || entry.upload.progress !== progress) publish()
  }

  function remove({ upload }: UploadEntry): void {
    if (entries.delete(upload.id)) publish()
  }

  return {
    update,
    remove,
    find: (id: string) => entries.get(id),
    getSnapshot: () => snapshot,
    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    /** Lists an entry while its work runs. A failure stays listed and also reaches the caller. */
    async track(
      upload: Omit<IntakeUpload, 'id'>,
      restart: UploadEntry['restart'],
      work: (entry: UploadEntry) => Promise<string>,
    ): Promise<string> {
      const id = crypto.randomUUID()
      const entry = { upload: { id, ...upload }, abort: new AbortController(), restart }
      entries.set(id, entry)
      publish()
      try {
        const mediaId = await work(entry)
        remove(entry)
        return mediaId
      } catch (error) {
        if (!entry.abort.signal.aborted) {
          console.error('[native editor media] upload failed', error)
          update(entry, { status: 'failed' })
        }
        throw error
      }
    },
    dispose(): void {
      for (const { abort } of entries.values()) abort.abort()
      entries.clear()
      listeners.clear()
      snapshot = []
    },
  }
}

/** For work that nobody waits for: its failure shows as a failed entry. */
export function leaveToList(work: Promise<unknown>): void {
  work.catch(() => undefined)
}
