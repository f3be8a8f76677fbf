import { useState, useSyncExternalStore } from 'react'

import { useSharedAttachments } from '../../features/attachments/index.ts'
import type { KeptDraft, RestoredDraft } from '../../features/chat-kit/index.ts'
import { useReturnedDraft } from '../../features/conversations/index.ts'
import { isStartOverMessageId } from '../run-state/index.ts'

/** What stands in a conversation's composer, until it is sent: it outlives the screen and a crash. */
export function useConversationDraft(conversationId: string): {
  keptDraft: KeptDraft
  restoredDraft: RestoredDraft | null
} {
  const { texts } = useSharedAttachments()!
  const returned = useReturnedDraft(conversationId)
  const textNow = () => texts.of(conversationId)
  const text = useSyncExternalStore(texts.subscribe, textNow)
  // An earlier composer has taken these words, and they stand in this one too.
  const [takenKey] = useState(() => (text ? returned?.key : undefined))
  const isDue =
    returned !== null &&
    returned.key !== takenKey &&
    // Such a request was not written by the person.
    !isStartOverMessageId(returned.key)
  return {
    keptDraft: [text, (changeOf) => texts.set(conversationId, changeOf(textNow()))],
    restoredDraft: isDue ? returned : null,
  }
}
