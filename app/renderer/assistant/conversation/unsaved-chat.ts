import { useEffect, useEffectEvent } from 'react'

import {
  type ImportedVideo,
  isAttachmentFailed,
  useSharedAttachments,
} from '../../features/attachments/index.ts'
import {
  isTake,
  itemsOf,
  showTakesAtHome,
  transferringItems,
  useConversationQuery,
  useConversationUploads,
} from '../../features/conversations/index.ts'

export function useUnsavedChat(conversationId: string) {
  const { data: thread } = useConversationQuery(conversationId)
  const { batches, resourceUploads, items } = useConversationUploads()
  const shared = useSharedAttachments()
  const transferring = transferringItems(
    batches,
    resourceUploads.map(({ itemId }) => itemId),
    items,
  )
  const preparing =
    shared?.sendingOf(conversationId).filter((attachment) => !isAttachmentFailed(attachment)) ?? []
  const fileCount = transferring.length + preparing.length
  const uploaded = batches.flatMap(({ itemIds }) => itemsOf(itemIds, items))
  // What has just arrived is posted a moment later.
  const hasContent = Boolean(
    thread?.messages?.length || thread?.resources.length || uploaded.length > 0,
  )
  // The service keeps a chat only once it has led to an edit.
  const isChatUnsaved =
    !thread?.collectionId && (fileCount > 0 || (hasContent && !thread?.activeRunId))
  const files = [
    ...Object.values(thread?.media ?? {}).map(
      ({ mediaId, fileName, contentType }) => [mediaId, fileName, contentType] as const,
    ),
    ...uploaded.map(({ mediaId, file: { name, type } }) => [mediaId, name, type] as const),
  ]
  const names = new Map(
    files.flatMap(([mediaId, name, type]) =>
      mediaId && isTake(name, type) ? [[mediaId, name]] : [],
    ),
  )
  const takes = [...names].map(([mediaId, name]) => ({ mediaId, name }))
  return {
    transferring,
    fileCount,
    isChatUnsaved,
    takes,
    isDesktop: shared?.local.isAvailable ?? false,
  }
}

/** Nothing leads back to an unsaved chat: until an edit holds them, its takes stand on Home as well. */
export function useTakesAtHome(takes: readonly ImportedVideo[], isChatUnsaved: boolean): void {
  const shared = useSharedAttachments()!
  const show = useEffectEvent((isShown: boolean) => showTakesAtHome(shared, takes, isShown))
  const ids = takes.map(({ mediaId }) => mediaId).join()
  useEffect(() => {
    if (ids) show(isChatUnsaved)
  }, [ids, isChatUnsaved])
}

/** Whoever has given a chat up isn't told later that something in it did not go out. */
export function useGivenUpChat(conversationId: string, isChatUnsaved: boolean): void {
  const { givenUp } = useSharedAttachments()!
  const leave = useEffectEvent(() => givenUp.set(conversationId, isChatUnsaved))
  useEffect(() => {
    givenUp.set(conversationId, false)
    return () => leave()
  }, [conversationId, givenUp])
}
