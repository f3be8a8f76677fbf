import {
  type AgentBrief,
  type Aspect,
  briefEditStyleOf,
  type EditStyleChoice,
  type SavedStyle,
} from '../../../foundation/api/index.ts'

export type BriefLevel = 'basic' | 'advanced'
export type PriorProjectRef = { projectId: string; revision: number }
export type BriefResource = { mediaId: string; note?: string | null }

/** A brief's working copy, which takes in what the rest of the conversation has decided. */
export type BriefDraft = {
  mediaIds: string[]
  aspect: Aspect
  outputs: number
  language: string
  level: BriefLevel | null
  /** "saved": the person's own look applies. */
  styleMode: 'auto' | 'saved'
  editFamily: EditStyleChoice
  resources: BriefResource[]
  priorProject: PriorProjectRef | null
}

export const briefLevelOf = (brief: AgentBrief, level?: BriefLevel | null): BriefLevel =>
  level ?? brief.level ?? 'basic'

export const takesPriorProject = ({ goal, baseProject, level }: AgentBrief): boolean =>
  goal === 'EDIT' && !baseProject && level === 'advanced'

export const isLookReference = ({ use }: { use: string }): boolean => use !== 'format'

/** A logo, or that there is none, is only named with the rest of a brand: the saved one has no part in it then. */
export const hasOwnBrand = ({ style }: AgentBrief): boolean => style?.logo !== undefined

export function hasOwnLook({ style, refs }: AgentBrief): boolean {
  return Boolean(style) || [...(refs?.links ?? []), ...(refs?.media ?? [])].some(isLookReference)
}

function styleModeOf(brief: AgentBrief, saved: SavedStyle | null): BriefDraft['styleMode'] {
  const hasContent =
    saved && (saved.hasBrandAssets || saved.colors.length > 0 || saved.summary?.trim())
  return hasContent || hasOwnLook(brief) ? 'saved' : 'auto'
}

export function briefDraftOf(brief: AgentBrief, saved: SavedStyle | null): BriefDraft {
  return {
    mediaIds: brief.media,
    aspect: brief.format.aspect,
    outputs: brief.outputs,
    language: brief.language,
    level: brief.level ?? null,
    styleMode: styleModeOf(brief, saved),
    editFamily: briefEditStyleOf(brief) ?? 'auto',
    resources: brief.resources ?? [],
    priorProject: brief.refs?.priorProject ?? null,
  }
}

export function applyPriorProject(
  draft: BriefDraft,
  priorProject: PriorProjectRef | null,
): BriefDraft {
  return { ...draft, priorProject, level: priorProject ? 'advanced' : draft.level }
}

export const resourcesTextOf = (resources: readonly BriefResource[]): string =>
  resources.map(({ mediaId, note }) => `${mediaId}:${note ?? ''}`).join('|')

/** Carries a change of the conversation's resources into the brief's; those it never held stay. */
export function mergeBriefResources(
  own: readonly BriefResource[],
  before: readonly BriefResource[],
  after: readonly BriefResource[],
): BriefResource[] {
  const find = (list: readonly BriefResource[], id: string) =>
    list.find(({ mediaId }) => mediaId === id)
  const kept = own.flatMap((resource) => {
    const [was, is] = [find(before, resource.mediaId), find(after, resource.mediaId)]
    if (!was) return resource
    if (!is) return []
    return (was.note ?? null) === (is.note ?? null)
      ? resource
      : { mediaId: is.mediaId, note: is.note }
  })
  const added = after.filter(({ mediaId }) => !find(before, mediaId) && !find(kept, mediaId))
  return [...kept, ...added.map(({ mediaId, note }) => ({ mediaId, note }))]
}

/** A detected language without a region doesn't undo the brief's region. */
export function spokenLanguageOf(stated: string, detected: string | null): string {
  const baseOf = (code: string) => code.split('-')[0]!.toLowerCase()
  return detected && baseOf(detected) !== baseOf(stated) ? detected : stated
}
