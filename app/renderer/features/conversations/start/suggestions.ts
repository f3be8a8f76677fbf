/*
 * Links the translated requests of two suggestions to the text of a draft. One function recognises
 * a suggestion by the words the text starts with, the other swaps an earlier request for a new one
 * and keeps what was typed after it.
 */
import { useTranslation } from 'react-i18next'

export type CreationSuggestion = 'clips' | 'edit'
export type SuggestionRequests = Record<CreationSuggestion, string>

const SUGGESTION_REQUESTS = {
  clips: 'workspace:home.suggestions.clips.request',
  edit: 'workspace:home.suggestions.edit.request',
} as const

export const SUGGESTION_PRODUCTS = { clips: 'repurpose', edit: 'autoedit' } as const

export function useSuggestionRequests(): SuggestionRequests {
  const { t } = useTranslation()
  return { clips: t(SUGGESTION_REQUESTS.clips), edit: t(SUGGESTION_REQUESTS.edit) }
}

export function suggestionOf(
  text: string,
  requests: SuggestionRequests,
): CreationSuggestion | null {
  return (
    (['clips', 'edit'] as const).find((suggestion) => text.startsWith(requests[suggestion])) ?? null
  )
}

export function replaceSuggestion(
  request: string,
  draft: string,
  allRequests: readonly string[],
): string {
  // Without a match nothing is cut off, and the whole draft, trimmed, goes on the line below the
  // new request.
  const earlier = allRequests.find((other) => draft.startsWith(other)) ?? ''
  const rest = draft.slice(earlier.length).trim()
  return rest ? `${request}\n${rest}` : request
}
