import { useReducer } from 'react'
import { z } from 'zod'

import { storedJson } from '../../../foundation/stored-values/index.ts'
import type { RecordedTake } from '../../capture/index.ts'
import { type ProposalScript, suggestedWpm } from '../../capture/script/index.ts'

type Reference = { key: string } & Record<string, unknown>

type Idea = {
  source: string
  idea: string
  generated: ProposalScript | null
  pastedText: string
  reference: Reference | null
  language: string | null
}

type ProposalDraft = {
  nicheId: string
  customNiche: string
  draft: Idea
  scriptChoice: 'script' | 'free' | null
  script: ProposalScript | null
  wpm: number
  take: RecordedTake | null
}

type DraftAction =
  | { type: 'niche'; nicheId: string; label: string }
  | { type: 'draft'; patch: Partial<Idea> }
  | { type: 'reference'; key: string; patch: Record<string, unknown> }
  | { type: 'script'; script: ProposalScript | null }
  | { type: 'wpm'; wpm: number }
  | { type: 'take'; take: RecordedTake | null }

export const PROPOSAL_DRAFT_DEFAULTS: ProposalDraft = {
  nicheId: 'fitness',
  customNiche: '',
  draft: {
    source: 'idea',
    idea: '',
    generated: null,
    pastedText: '',
    reference: null,
    language: null,
  },
  scriptChoice: null,
  script: null,
  wpm: suggestedWpm(undefined),
  take: null,
}

const storedNiche = storedJson('proposal.niche')

const nicheSchema = z.object({ nicheId: z.string(), label: z.string() })

export function proposalDraftReducer(state: ProposalDraft, action: DraftAction): ProposalDraft {
  const { reference } = state.draft
  switch (action.type) {
    case 'niche': {
      const { nicheId, label: customNiche } = action
      if (nicheId === state.nicheId && customNiche === state.customNiche) return state
      const draft = { ...PROPOSAL_DRAFT_DEFAULTS.draft, reference }
      return { ...PROPOSAL_DRAFT_DEFAULTS, nicheId, customNiche, draft, wpm: state.wpm }
    }
    case 'draft':
      return { ...state, draft: { ...state.draft, ...action.patch } }
    case 'reference': {
      if (reference?.key !== action.key) return state
      if (Object.entries(action.patch).every(([name, value]) => reference[name] === value))
        return state
      return { ...state, draft: { ...state.draft, reference: { ...reference, ...action.patch } } }
    }
    case 'script': {
      const { script } = action
      const take = JSON.stringify(script) === JSON.stringify(state.script) ? state.take : null
      return { ...state, scriptChoice: script ? 'script' : 'free', script, take }
    }
    case 'wpm':
      return { ...state, wpm: action.wpm }
    case 'take':
      return { ...state, take: action.take }
  }
}

export function useProposalDraft() {
  const [state, dispatch] = useReducer(
    proposalDraftReducer,
    PROPOSAL_DRAFT_DEFAULTS,
    (defaults) => {
      const niche = nicheSchema.safeParse(storedNiche.read()).data
      return niche ? { ...defaults, nicheId: niche.nicheId, customNiche: niche.label } : defaults
    },
  )

  function choose(nicheId: string, label: string): void {
    storedNiche.write({ nicheId, label })
    dispatch({ type: 'niche', nicheId, label })
  }

  return {
    ...state,
    chooseNiche: (nicheId: string) => choose(nicheId, ''),
    chooseCustomNiche: (label: string) => choose('custom', label),
    updateDraft: (patch: Partial<Idea>) => dispatch({ type: 'draft', patch }),
    updateReference: (key: string, patch: Record<string, unknown>) =>
      dispatch({ type: 'reference', key, patch }),
    chooseScript: (script: ProposalScript | null) => dispatch({ type: 'script', script }),
    setWpm: (wpm: number) => dispatch({ type: 'wpm', wpm }),
    setTake: (take: RecordedTake | null) => dispatch({ type: 'take', take }),
  }
}
