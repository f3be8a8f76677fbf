import type { AgentBrief, Conversation, SavedStyle } from '../../../foundation/api/index.ts'
import { runIdOf, useRunQuery } from '../../run-state/index.ts'
import { hasOwnBrand, takesPriorProject } from '../draft/index.ts'
import { type PriorProject, usePriorProject } from './prior-project.ts'

/** The brand that an edit was made with */
function useBrandOf(edit: PriorProject | undefined) {
  // Nobody is to pay for a video that lacks its brand because a request has failed.
  const { data: run, isResolving } = useRunQuery(edit?.originRunId, { isNeeded: true })
  const { summary = null, colors = [], logo } = run?.brief.style ?? {}
  const brand: SavedStyle | null =
    logo || colors.length > 0
      ? { summary, colors, logo: logo ?? undefined, hasBrandAssets: Boolean(logo) }
      : null
  return { brand, isResolving }
}

/** A brief with the edit that it is to be like, and the brand that it takes: the picked edit's goes before the saved one. */
export function useBriefModel(
  planned: AgentBrief,
  { conversationId, messages = [] }: Conversation,
  { savedStyle, isOpen }: { savedStyle: SavedStyle | null; isOpen: boolean },
) {
  // After the first run nobody is asked any more.
  const isAsked = takesPriorProject(planned) && !messages.some(runIdOf)
  const named = planned.refs?.priorProject
  const { prior, projects, picked, isAnswered, isResolving } = usePriorProject(
    conversationId,
    isOpen && isAsked,
    named,
  )
  const model = isAsked ? picked : undefined
  const { brand, isResolving: isBrandResolving } = useBrandOf(model)
  // Whoever picks another one wants nothing of the one that they had named.
  const isOther = isAsked && isAnswered && hasOwnBrand(planned)
  return {
    brief: isOther ? { ...planned, style: undefined } : planned,
    savedStyle: model ? brand : savedStyle,
    prior: isAsked ? prior : undefined,
    projects,
    isResolving: isResolving || isBrandResolving,
  }
}
