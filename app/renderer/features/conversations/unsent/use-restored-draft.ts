import { useSyncExternalStore } from 'react'

import { useDisposable } from '../../../shell/use-disposable.ts'
import { useSharedAttachments } from '../../attachments/index.ts'
import { useRefusedTurnDraft } from '../turns/turn-state.ts'

/** The text that a conversation's composer gets back: refused by the service, or never sent to it. */
export function useRestoredDraft(conversationId: string): { key: string; text: string } | null {
  const refused = useRefusedTurnDraft(conversationId)
  const { texts } = useSharedAttachments()!
  const unsent = useSyncExternalStore(texts.subscribe, () => texts.of(conversationId))
  // Like all that stands in a composer, it goes when the person leaves the conversation.
  useDisposable(() => ({ dispose: () => texts.set(conversationId, '') }))
  return refused ?? (unsent ? { key: 'unsent', text: unsent } : null)
}
