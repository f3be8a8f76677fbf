import { useEffect, useRef, useState } from 'react'

import { isAttachmentFailed, useSharedAttachments } from '../../features/attachments/index.ts'
import {
  type ChatProject,
  isBatchSettled,
  itemsOf,
  textMessageOf,
  useConversationSender,
  useConversationUploads,
  useHandOverImportedVideos,
  useLinkImport,
  useUploadFailureToast,
  withProjectHeader,
} from '../../features/conversations/index.ts'
import { type FileWithHandle, trackLocalMediaAdded } from '../../features/uploads/index.ts'

export type StagedUploads = ReturnType<typeof useStagedUploads>

/**
 * Files that wait in the composer, and the sending of a text with them. In the desktop application
 * they stay on this computer until they are sent; elsewhere they upload meanwhile.
 */
export function useStagedUploads(conversationId: string) {
  const uploads = useConversationUploads()
  const shared = useSharedAttachments()!
  const { send } = useConversationSender()
  const showFailure = useUploadFailureToast()
  const [itemIds, setItemIds] = useState<readonly string[]>([])
  const told = useRef(new Set<string>())
  const items = itemsOf(itemIds, uploads.items)
  const handOver = useHandOverImportedVideos()
  const linkImport = useLinkImport(conversationId, (video) => {
    // A held text follows the video, and asks for the reply itself.
    const shouldReply = !uploads.queuedMessages.has(conversationId)
    handOver(conversationId, [video], { shouldReply })
  })
  const hasLocalFiles = !shared.stagedOf(conversationId).every(isAttachmentFailed)

  useEffect(() => {
    for (const { id, file, state } of items) {
      if (state.status !== 'failed' || told.current.has(id)) continue
      told.current.add(id)
      showFailure(file.name, state.code)
    }
  })

  // A text must overtake neither the videos it speaks of nor a text that waits for them.
  const mustWait =
    items.length > 0 ||
    shared.isSendingTo(conversationId) ||
    uploads.queuedMessages.has(conversationId) ||
    uploads.batches.some(
      (batch) => batch.status === 'waiting' && !isBatchSettled(batch, uploads.items),
    )

  /** A video that the words link to comes along, and they are about that one. */
  function takeLinks(written: string, project: ChatProject | null) {
    const { rest, attachmentIds, serverLinks } = shared.local.takeVideoLinks(
      written,
      conversationId,
    )
    for (const id of attachmentIds) shared.local.update(id, { isSent: true })
    for (const { link } of serverLinks) linkImport.importLink(link, null)
    const hasLinks = attachmentIds.length + serverLinks.length > 0
    return {
      hasLinks,
      text: project && rest && !hasLinks ? withProjectHeader(project, rest) : rest,
    }
  }

  return {
    linkImport,
    items,
    hasFiles: items.length > 0 || hasLocalFiles,
    stage(files: readonly (File | FileWithHandle)[]): void {
      if (shared.local.isAvailable)
        return shared.local.attachFiles(
          files.map((given) => ('file' in given ? given.file : given)),
        )
      const added = uploads.enqueue(files)
      trackLocalMediaAdded(added.map(({ file }) => file))
      setItemIds((earlier) => [...earlier, ...added.map(({ id }) => id)])
    },
    remove(itemId: string): void {
      uploads.cancel(itemId)
      setItemIds((earlier) => earlier.filter((id) => id !== itemId))
    },
    sendWith(written: string, project: ChatProject | null = null): void {
      const { text, hasLinks } = takeLinks(written, project)
      if (hasLocalFiles) return shared.sendStaged(conversationId, text)
      uploads.addBatch(conversationId, items, { shouldReply: !text })
      setItemIds([])
      if (text && (mustWait || hasLinks || !send(textMessageOf(text))))
        shared.holdText(conversationId, text)
    },
  }
}
