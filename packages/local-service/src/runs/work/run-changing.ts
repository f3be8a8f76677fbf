import { REPLIES } from '../../assistant/replies.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import { wantsHeadline } from '../asked/asked-headline.ts'
import type { Finishing } from '../dressing/finishing.ts'
import { priceOf } from '../price/price.ts'
import type { RunEnding } from './run-ending.ts'
import { enter, type RunHandle, running } from './run-handle.ts'

type Collaborators = {
  projects: ProjectShelf
  finishing: Finishing
  ending: Pick<RunEnding, 'deliver'>
}

/** A run that changes a result in its place: it gives it pictures, or another headline. */
export const createRunChanging =
  ({ projects, finishing, ending }: Collaborators, now: () => number) =>
  async (handle: RunHandle, projectId: string): Promise<void> => {
    enter(handle, 'EDIT', new Date(now()).toISOString())
    const run = running(handle)
    const { userId, brief } = run
    const project = projects.find(userId, projectId)
    const resources = await finishing.addPictures(run, project)
    handle.change({ projectIds: [projectId], resources })
    const isDressed = resources.some(({ used }) => used)
    const remarks = resources.length > 0 && !isDressed ? [REPLIES.noRoom] : []
    let isChanged = isDressed
    if (wantsHeadline(brief.request)) {
      const headline = await finishing.retitle(projects.find(userId, projectId), run)
      isChanged ||= headline !== undefined
      remarks.push(
        headline ? REPLIES.retitled.replace('{headline}', () => headline) : REPLIES.unchanged,
      )
    }
    const charged = priceOf(brief, isChanged ? 1 : 0, isDressed)
    ending.deliver(handle, { collectionId: project.collectionId, charged, remarks })
  }
