import {
  createContext,
  type ReactNode,
  useContext,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react'

import { useBeforeUnloadGuard } from '../../../shell/use-before-unload-guard.ts'
import {
  type AttachmentTrace,
  isAttachmentFailed,
  isAttachmentFleeting,
  type LocalAttachment,
} from '../local-attachment.ts'
import { type LocalAttachments, useLocalAttachments } from '../local/use-local-attachments.ts'
import {
  createUnsentParts,
  type ImportedVideo,
  type ImportingLink,
  type UnsentParts,
} from '../unsent-parts.ts'
import type { AttachmentOutbox } from './attachment-outbox.ts'
import { useLocalAttachmentSender } from './use-attachment-sender.ts'

export type SharedAttachments = {
  local: LocalAttachments
  texts: UnsentParts<string>
  importedVideos: UnsentParts<readonly ImportedVideo[]>
  importingLinks: UnsentParts<readonly ImportingLink[]>
  /** Recorded for a conversation that does not exist yet. */
  takes: UnsentParts<readonly AttachmentTrace[]>
  /** Chats that were left for good, whatever was still unsent in them. */
  givenUp: UnsentParts<boolean>
  /** Those of the home composer, which belong to no conversation yet. */
  unclaimed: LocalAttachment[]
  stagedOf: (conversationId: string) => LocalAttachment[]
  sendingOf: (conversationId: string) => LocalAttachment[]
  /** While it holds, the conversation's queued message waits: for one video at least, if any was sent. */
  isSendingTo: (conversationId: string) => boolean
  sendStaged: (conversationId: string, text: string) => void
  claimUnclaimed: (conversationId: string) => void
  holdText: (conversationId: string, text: string) => void
  /** Words about a video that doesn't come would be taken for words about another one: they can be changed. */
  returnText: (conversationId: string) => void
  /** New attachments go to this conversation. */
  setCurrentConversation: (conversationId: string | null) => void
}

const SharedAttachmentsContext = createContext<SharedAttachments | null>(null)

export function useSharedAttachments(): SharedAttachments | null {
  return useContext(SharedAttachmentsContext)
}

function createCurrentConversation() {
  let current: string | undefined
  return {
    ownerOf: () => current,
    setCurrentConversation(conversationId: string | null): void {
      current = conversationId ?? undefined
    },
  }
}

/** Keeps attachments alive from screen to screen, until their files are in the upload queue. */
export function SharedAttachmentsProvider({
  outbox,
  children,
}: {
  outbox: AttachmentOutbox
  children: ReactNode
}) {
  const [{ ownerOf, setCurrentConversation }] = useState(createCurrentConversation)
  const local = useLocalAttachments({ ownerOf })
  const [texts] = useState(() => createUnsentParts(''))
  const [importedVideos] = useState(() => createUnsentParts<readonly ImportedVideo[]>([]))
  const [importingLinks] = useState(() => createUnsentParts<readonly ImportingLink[]>([]))
  const [takes] = useState(() => createUnsentParts<readonly AttachmentTrace[]>([]))
  const [givenUp] = useState(() => createUnsentParts(false))
  useSyncExternalStore(importingLinks.subscribe, importingLinks.all)
  useSyncExternalStore(importedVideos.subscribe, importedVideos.all)
  const { attachments } = local
  const sent = useMemo(() => attachments.filter(({ isSent }) => isSent), [attachments])
  useLocalAttachmentSender({ sent, local, outbox })
  useBeforeUnloadGuard(!sent.every(isAttachmentFailed) || attachments.some(isAttachmentFleeting))

  const unclaimed = attachments.filter(({ owner }) => owner === undefined)
  const stagedOf = (conversationId: string) =>
    attachments.filter(({ owner, isSent }) => owner === conversationId && !isSent)
  const markSent = (marked: LocalAttachment[]) => {
    for (const { id } of marked) local.update(id, { isSent: true })
  }

  const returnText = (conversationId: string) => {
    const words = [outbox.takeHeldText(conversationId), texts.of(conversationId)]
    texts.set(conversationId, words.filter(Boolean).join('\n'))
  }

  // A new value with every render: each of them follows a change of the attachments or the outbox.
  const shared: SharedAttachments = {
    local: {
      ...local,
      remove(attachment) {
        const { itemId, link, isSent, owner } = attachment
        if (itemId) outbox.cancel(itemId)
        if (link && isSent && owner) returnText(owner)
        local.remove(attachment)
      },
    },
    texts,
    importedVideos,
    importingLinks,
    takes,
    givenUp,
    unclaimed,
    stagedOf,
    holdText: outbox.holdText,
    returnText,
    setCurrentConversation,
    sendingOf: (conversationId) => sent.filter(({ owner }) => owner === conversationId),
    isSendingTo: (conversationId) =>
      [importingLinks, importedVideos].some((each) => each.of(conversationId).length > 0) ||
      sent.some(
        (attachment) =>
          attachment.owner === conversationId &&
          !(attachment.isLeftBehind && isAttachmentFailed(attachment)),
      ),
    sendStaged(conversationId, text) {
      markSent(stagedOf(conversationId).filter((attachment) => !isAttachmentFailed(attachment)))
      if (text) outbox.holdText(conversationId, text)
    },
    claimUnclaimed: (conversationId) => markSent(local.adopt(conversationId)),
  }
  return <SharedAttachmentsContext value={shared}>{children}</SharedAttachmentsContext>
}
