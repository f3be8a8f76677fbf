/*
 * Sends the queued message of a conversation as soon as no run, turn, file or upload batch stands
 * in its way.
 */
import { useEffect } from 'react'

import type { Conversation } from '../../foundation/api/index.ts'
import { useSharedAttachments } from '../attachments/index.ts'
import { useConversationSender, useConversationUploads } from './conversation-provider.tsx'
import { useIsTurnActive } from './turns/turn-state.ts'
import { isBatchSettled } from './uploads/upload-batches.ts'

/** Sends the text that was written during uploads, once the videos it speaks of are in the conversation. */
export function useQueuedMessageSender(conversation: Conversation | undefined): void {
  const conversationId = conversation?.conversationId ?? ''
  const { batches, items, queuedMessages, dropQueuedMessage } = useConversationUploads()
  const { send } = useConversationSender()
  const isTurnActive = useIsTurnActive(conversationId)
  const isSendingFiles = useSharedAttachments()?.isSendingTo(conversationId)
  const message = queuedMessages.get(conversationId)
  // Without a conversation `activeRunId` is undefined, not null, so nothing is due.
  const isDue =
    conversation?.activeRunId === null &&
    !isTurnActive &&
    !isSendingFiles &&
    batches.every((batch) => isBatchSettled(batch, items))

  useEffect(() => {
    if (!message || !isDue) return
    // A change before the timer fires clears it, so no message goes out on a state that no longer
    // holds.
    const timer = setTimeout(() => {
      // The message stays queued if `send` does not take it.
      if (send(message)) dropQueuedMessage(conversationId)
    })
    return () => clearTimeout(timer)
  }, [message, isDue, send, dropQueuedMessage, conversationId])
}
