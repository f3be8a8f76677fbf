import { skipToken, useQuery } from '@tanstack/react-query'
import { useState } from 'react'

import { type PostSuggestion, useDomain } from '../../foundation/api/index.ts'
import type { PostSuggestionText } from './post-text.ts'

export type PostSuggestions = {
  status: 'idle' | 'generating' | 'ready'
  tiktok: PostSuggestionText | null
  youtube: PostSuggestionText | null
}

/** What was suggested stays, while a newer revision has nothing to offer yet. */
export function usePostSuggestions(projectId: string, revision: number | null): PostSuggestions {
  const { domain } = useDomain()
  const { data, isFetching } = useQuery({
    queryKey: ['post-suggestions', projectId, revision],
    queryFn:
      revision === null
        ? skipToken
        : () => domain.getPostSuggestionsContext().suggest(projectId, revision),
    retry: false,
    staleTime: ({ state }) => (state.data?.status === 'TRANSCRIBING' ? 0 : Infinity),
  })
  const [lastReady, setLastReady] = useState<PostSuggestion>()
  if (data?.status === 'READY' && data !== lastReady) setLastReady(data)
  const { tiktok, youtube } = postSuggestionsOf(lastReady)
  return {
    status: isFetching ? 'generating' : tiktok || youtube ? 'ready' : 'idle',
    tiktok,
    youtube,
  }
}

function postSuggestionsOf(answer: PostSuggestion | undefined): Omit<PostSuggestions, 'status'> {
  if (answer?.status !== 'READY' || !answer.suggestionId) return { tiktok: null, youtube: null }
  const { suggestionId, tiktok, youtube } = answer
  return {
    tiktok: tiktok && { title: '', description: tiktok.caption, hashtags: [], suggestionId },
    youtube: youtube && { ...youtube, hashtags: [], suggestionId },
  }
}
