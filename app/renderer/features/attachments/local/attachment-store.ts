import type { DesktopLinkDownloadProgress } from '@kavrix/desktop-bridge'

import type {
  LocalAttachment,
  LocalAttachmentState,
  ReadyAttachmentState,
} from '../local-attachment.ts'

export type AttachmentStore = ReturnType<typeof createAttachmentStore>

/** The attachments, newest first. Unknown ids change nothing. */
export function createAttachmentStore() {
  const listeners = new Set<() => void>()
  let attachments: readonly LocalAttachment[] = []

  function replace(next: readonly LocalAttachment[]): void {
    attachments = next
    for (const listener of listeners) listener()
  }

  const find = (id: string) => attachments.find((attachment) => attachment.id === id)

  function update(id: string, fields: Partial<LocalAttachment>): void {
    if (find(id)) replace(attachments.map((one) => (one.id === id ? { ...one, ...fields } : one)))
  }

  return {
    find,
    update,
    list: () => attachments,
    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    add: (attachment: LocalAttachment) => replace([attachment, ...attachments]),
    remove: (id: string) => replace(attachments.filter((attachment) => attachment.id !== id)),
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
      const adopted = attachments.filter(({ owner }) => !owner)
      replace(attachments.map((one) => (one.owner ? one : { ...one, owner: conversationId })))
      return adopted
    },
  }
}
