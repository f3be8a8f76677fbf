import type { DesktopLinkDownloadProgress } from '@kavrix/desktop-bridge'

import { createLive } from '../../../foundation/live-value/index.ts'
import type {
  LocalAttachment,
  LocalAttachmentState,
  ReadyAttachmentState,
} from '../local-attachment.ts'

export type AttachmentStore = ReturnType<typeof createAttachmentStore>

/** The attachments, newest first. Unknown ids change nothing. */
export function createAttachmentStore() {
  const { get: list, set: replace, subscribe } = createLive<readonly LocalAttachment[]>([])

  const find = (id: string) => list().find((attachment) => attachment.id === id)

  function update(id: string, fields: Partial<LocalAttachment>): void {
    if (find(id)) replace(list().map((one) => (one.id === id ? { ...one, ...fields } : one)))
  }

  return {
    find,
    update,
    list,
    subscribe,
    add: (attachment: LocalAttachment) => replace([attachment, ...list()]),
    remove: (id: string) => replace(list().filter((attachment) => attachment.id !== id)),
    setStatus: (id: string, status: LocalAttachmentState) => update(id, { status }),
    updateReady(id: string, fields: Partial<ReadyAttachmentState>): void {
      const status = find(id)?.status
      if (status?.kind === 'ready') update(id, { status: { ...status, ...fields } })
    },
    showDownloadProgress(id: string, progress: DesktopLinkDownloadProgress): void {
      const { status, title } = find(id) ?? {}
      if (status?.kind !== 'downloading' || status.jobId !== progress.jobId) return
      update(id, { title: title ?? progress.title ?? null, status: { ...status, progress } })
    },
    /** Gives those without an owner this one, and answers which they were. */
    adopt(conversationId: string): LocalAttachment[] {
      const adopted = list().filter(({ owner }) => !owner)
      replace(list().map((one) => (one.owner ? one : { ...one, owner: conversationId })))
      return adopted
    },
  }
}
