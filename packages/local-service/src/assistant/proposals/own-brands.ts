import { isDeepStrictEqual } from 'node:util'

import type { Brief } from '../../conversations/brief.ts'
import type { StoredConversation } from '../../conversations/conversation-shelf.ts'
import { type BriefStyle, clipsThat } from '../../conversations/planned-clips.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import type { StoredProject } from '../../projects/stored-project.ts'
import type { StoredRun } from '../../runs/record/stored-run.ts'
import type { RecordStore } from '../../store/record-store.ts'
import { formOf, wantsOthers, type Wish } from '../wish.ts'
import { createModelEdits } from './model-edits.ts'

type Collaborators = { store: RecordStore; projects: Pick<ProjectShelf, 'allOf'> }

const following = (brief: Brief, { projectId, headRevision: revision }: StoredProject): Brief => ({
  ...brief,
  refs: { ...brief.refs, priorProject: { projectId, revision } },
})

/** The results that a plan makes anew, or just the same again. */
function changedBy(wish: Wish, { baseProject, clips }: Brief): string[] {
  if (baseProject) return [baseProject.projectId]
  if (clips) return clipsThat({ clips }, 'changed')
  const { from, latest, results } = wish
  if (latest?.said.isAgain) return results?.projectIds ?? []
  const isSameForm = from !== undefined && formOf(from) === formOf(wish)
  return isSameForm && !wantsOthers(latest?.said) ? (from.results?.projectIds ?? []) : []
}

/**
 * What a plan only changes keeps its brand, whichever is saved by now: the next customer's may be.
 * Clips of the fast way that are wanted with more have had no chance to show any.
 */
export const createOwnBrands = (collaborators: Collaborators) => {
  const { store, projects } = collaborators
  const modelOf = createModelEdits(collaborators)

  return (conversation: StoredConversation, wish: Wish, planned: Brief): Brief => {
    const { from, color, level } = wish
    const changed = changedBy(wish, planned)
    const model = modelOf(conversation, planned, changed)
    const brief = model ? following(planned, model.edit) : planned
    const isFirstLook = from && level === 'advanced' && from.level !== 'advanced'
    const kept = model?.isNamed ? [model.edit.projectId] : isFirstLook ? [] : changed
    if (kept.length === 0) return brief
    // A colour that is named now goes before that of the clip.
    const named = color === from?.color ? {} : brief.style
    const results = projects.allOf(conversation.userId)
    const brandOf = (id?: string): BriefStyle => {
      const result = results.find(({ projectId }) => projectId === id)
      const run = store.table<StoredRun>('runs').get(result?.originRunId ?? '')
      const own = result?.style ?? run?.brief.style
      return { ...own, logo: own?.logo ?? null, ...named }
    }
    const hasNew = brief.clips && brief.outputs > kept.length
    const style = hasNew ? brief.style : brandOf(kept[0])
    const clips = brief.clips?.map((clip) => {
      const own = clip.becomes === 'changed' ? brandOf(clip.projectId) : style
      return isDeepStrictEqual(own, style) ? clip : { ...clip, style: own }
    })
    return { ...brief, style, ...(clips && { clips }) }
  }
}
