import { useEffect, useId, useSyncExternalStore } from 'react'

import { useSharedAttachments } from '../../features/attachments/index.ts'
import type { KeptDraft, RestoredDraft } from '../../features/chat-kit/index.ts'
import { useReturnedDraft } from '../../features/conversations/index.ts'
import { useDisposable } from '../../shell/use-disposable.ts'
import { isStartOverMessageId } from '../runs/state/index.ts'

/** By conversation. A page that changes its layout shows a new one before the old one is gone. */
const newestComposers = new Map<string, string>()

/** What stands in a conversation's composer; like the one of the home page, it outlives a crash. */
export function useConversationDraft(
  conversationId: string,
  wordsOf = (text: string): string => text,
): { keptDraft: KeptDraft; restoredDraft: RestoredDraft | null } {
  const { texts } = useSharedAttachments()!
  const returned = useReturnedDraft(conversationId)
  const textNow = () => wordsOf(texts.of(conversationId))
  const text = useSyncExternalStore(texts.subscribe, textNow)
  const composer = useId()
  useEffect(() => void newestComposers.set(conversationId, composer), [conversationId, composer])
  // Like all that stands in a composer, it goes when the person leaves the conversation.
  useDisposable(() => ({
    dispose() {
      if (newestComposers.get(conversationId) !== composer) return
      newestComposers.delete(conversationId)
      texts.set(conversationId, '')
    },
  }))
  // A request to start over was not written by the person.
  const isWritten = returned !== null && !isStartOverMessageId(returned.key)
  return {
    keptDraft: [text, (changeOf) => texts.set(conversationId, changeOf(textNow()))],
    restoredDraft: isWritten ? { ...returned, text: wordsOf(returned.text) } : null,
  }
}
