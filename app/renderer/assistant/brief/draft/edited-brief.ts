import type { AgentBrief, SavedStyle } from '../../../foundation/api/index.ts'
import {
  type BriefDraft,
  briefDraftOf,
  hasOwnBrand,
  hasOwnLook,
  isLookReference,
  resourcesTextOf,
} from './brief-draft.ts'

export function isBriefDraftChanged(
  brief: AgentBrief,
  draft: BriefDraft,
  saved: SavedStyle | null,
): boolean {
  const textOf = ({
    mediaIds,
    aspect,
    outputs,
    language,
    level,
    resources,
    priorProject: prior,
  }: BriefDraft) =>
    JSON.stringify([
      mediaIds,
      aspect,
      outputs,
      language,
      level,
      resourcesTextOf(resources),
      prior?.projectId,
      prior?.revision,
    ])
  const original = briefDraftOf(brief, saved)
  if (textOf(original) !== textOf(draft)) return true
  if (draft.level !== 'advanced') return false
  const lacksLogo = saved?.logo !== undefined && !hasOwnBrand(brief)
  const isLookUnwritten = draft.styleMode === 'saved' && (lacksLogo || !hasOwnLook(brief))
  return (
    isLookUnwritten ||
    original.styleMode !== draft.styleMode ||
    original.editFamily !== draft.editFamily
  )
}

function referencesOf(
  { refs }: AgentBrief,
  draft: BriefDraft,
  keepsLook: boolean,
): AgentBrief['refs'] {
  const isKept = (reference: { use: string }) => keepsLook || !isLookReference(reference)
  const links = refs?.links?.filter(isKept) ?? []
  const media = refs?.media?.filter(isKept) ?? []
  const priorProject = draft.level === 'advanced' ? draft.priorProject : null
  if (links.length + media.length === 0 && !priorProject) return undefined
  return {
    ...(links.length > 0 && { links }),
    ...(media.length > 0 && { media }),
    ...(priorProject && { priorProject }),
  }
}

/** A colour that the chat asked for goes before the saved ones, and hides no logo. */
const styleOf = ({ style }: AgentBrief, saved: SavedStyle | null): AgentBrief['style'] => ({
  ...(style ?? {
    summary: saved?.summary || undefined,
    ...(saved && saved.colors.length > 0 && { colors: saved.colors }),
  }),
  ...(saved?.logo && { logo: saved.logo }),
})

export function editedBriefOf(
  brief: AgentBrief,
  draft: BriefDraft,
  saved: SavedStyle | null,
  hasResources: boolean,
): AgentBrief {
  const isAdvanced = draft.level === 'advanced'
  const keepsLook = isAdvanced && draft.styleMode === 'saved'
  const writesFamily = isAdvanced && (brief.editStyle || draft.editFamily !== 'auto')
  const writesResources = hasResources && (draft.resources.length > 0 || brief.resources)
  return {
    ...brief,
    media: draft.mediaIds,
    format: { aspect: draft.aspect },
    outputs: draft.outputs,
    language: draft.language,
    level: draft.level ?? brief.level,
    refs: referencesOf(brief, draft, keepsLook),
    style: hasOwnBrand(brief) ? brief.style : keepsLook ? styleOf(brief, saved) : undefined,
    editStyle: writesFamily ? { family: draft.editFamily } : undefined,
    resources: writesResources
      ? draft.resources.map(({ mediaId, note }) => (note ? { mediaId, note } : { mediaId }))
      : undefined,
  }
}
