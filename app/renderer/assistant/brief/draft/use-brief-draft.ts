import { useQuery } from '@tanstack/react-query'
import { useMemo, useState } from 'react'

import { assistantQueryKeys } from '../../../features/conversations/index.ts'
import { type AgentBrief, type SavedStyle, useDomain } from '../../../foundation/api/index.ts'
import {
  applyPriorProject,
  type BriefDraft,
  briefDraftOf,
  type BriefResource,
  mergeBriefResources,
  type PriorProjectRef,
  resourcesTextOf,
  spokenLanguageOf,
} from './brief-draft.ts'

const LANGUAGE_POLL_MS = 5000
const LANGUAGE_PATIENCE_MS = 180_000

function useSpokenLanguage(mediaId: string | undefined): string | null {
  const { domain } = useDomain()
  const [since] = useState(Date.now)
  const { data } = useQuery({
    queryKey: assistantQueryKeys.spokenLanguage(mediaId ?? ''),
    queryFn: () => domain.getCaptionsContext().getMediaTranscript(mediaId!),
    enabled: mediaId !== undefined,
    staleTime: Infinity,
    retry: false,
    refetchInterval: ({ state }) => {
      const isSettled = state.data?.status === 'COMPLETED' || state.data?.status === 'FAILED'
      return isSettled || Date.now() - since >= LANGUAGE_PATIENCE_MS ? false : LANGUAGE_POLL_MS
    },
  })
  return data?.status === 'COMPLETED' ? (data.language ?? null) : null
}

function useResourceSync(
  brief: AgentBrief,
  current: readonly BriefResource[],
  isOpen: boolean,
): BriefResource[] {
  const takesResources = brief.level === 'advanced'
  const [state, setState] = useState(() => ({
    seen: current,
    own: mergeBriefResources(brief.resources ?? [], [], takesResources ? current : []),
  }))
  if (resourcesTextOf(state.seen) !== resourcesTextOf(current)) {
    setState({
      seen: current,
      own:
        isOpen && takesResources ? mergeBriefResources(state.own, state.seen, current) : state.own,
    })
  }
  return state.own
}

type DraftSources = {
  savedStyle: SavedStyle | null
  resources: readonly BriefResource[]
  /** What was picked; without a question about it, the brief's own stands. */
  prior?: PriorProjectRef | null
  isOpen: boolean
}

/** Only the resources have a history; the rest is derived, so a brand that loads late still counts. */
export function useBriefDraft(
  brief: AgentBrief,
  { savedStyle, resources: current, prior, isOpen }: DraftSources,
): BriefDraft {
  const resources = useResourceSync(brief, current, isOpen)
  const detected = useSpokenLanguage(isOpen ? brief.media[0] : undefined)
  return useMemo(() => {
    const draft = {
      ...briefDraftOf(brief, savedStyle),
      resources,
      language: spokenLanguageOf(brief.language, detected),
    }
    return prior === undefined ? draft : applyPriorProject(draft, prior)
  }, [brief, savedStyle, resources, detected, prior])
}
