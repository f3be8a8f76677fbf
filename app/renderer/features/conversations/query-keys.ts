/*
 * Gathers the React Query keys of conversation data in one place, so that whoever reads, writes or
 * invalidates an entry uses the same key; four come from live-events.
 */
import type { AgentBrief } from '../../foundation/api/index.ts'
import {
  agentRunQueryKey,
  assistantTurnQueryKey,
  conversationListQueryKey,
  conversationQueryKey,
} from '../../foundation/live-events/index.ts'

export const assistantQueryKeys = {
  conversations: () => conversationListQueryKey,
  conversation: conversationQueryKey,
  turn: assistantTurnQueryKey,
  run: agentRunQueryKey,
  estimates: (brief: AgentBrief) => ['brief-estimates', brief],
  spokenLanguage: (mediaId: string) => ['spoken-language', mediaId],
  savedBrand: () => ['saved-brand'],
  skills: () => ['assistant-skills'],
}
