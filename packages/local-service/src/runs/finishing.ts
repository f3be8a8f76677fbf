import { readFile } from 'node:fs/promises'

import type { MediaShelf } from '../media/media-shelf.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import type { StoredProject } from '../projects/stored-project.ts'
import type { Storage } from '../storage/storage.ts'
import { brandOf, layLogo } from './brand.ts'
import { placeCutaway } from './cutaways.ts'
import { type TitledDocument, writeHeadline } from './headline-writing.ts'
import type { OpenResult } from './own-pictures.ts'
import type { ResourceUse, StoredRun } from './stored-run.ts'

/** What runs change in results that exist; each change is a revision. */
export type Finishing = {
  /** Brings the brand and the brief's pictures and clips into a run's results. */
  dress: (run: StoredRun) => Promise<ResourceUse[]>
  /** Answers the new headline; without one, nothing has changed. */
  retitle: (project: StoredProject, request: string) => Promise<string | undefined>
}

type Document = OpenResult['document'] &
  TitledDocument & { project?: { captions?: { activeWord?: object } } }

const mediaIdsIn = ({ document: { media = [] } }: OpenResult): string[] => media.map(({ id }) => id)

export function createFinishing({
  projects,
  media,
  storage,
}: {
  projects: ProjectShelf
  media: MediaShelf
  storage: Storage
}): Finishing {
  const open = async (
    project: StoredProject,
  ): Promise<{ project: StoredProject; document: Document }> => {
    const object = storage.get(projects.documentPathOf(project, project.headRevision))!
    const document = JSON.parse(await readFile(storage.fileOf(object), 'utf8')) as Document
    return { project, document }
  }

  return {
    dress: async ({ userId, projectIds, brief }) => {
      const { baseProject, resources = [] } = brief
      const { fill, logo } = brandOf(brief, userId, media)
      if (!fill && !logo && resources.length === 0) return []
      const results = await Promise.all(
        projects
          .allOf(userId)
          .filter(({ projectId }) => projectIds.includes(projectId))
          .map(open),
      )
      for (const result of results) {
        const captions = result.document.project?.captions
        if (fill && captions) captions.activeWord = { fill }
        if (logo) layLogo(result, logo)
      }
      // A change brings all pictures of its chat along, and those of earlier runs are in already.
      const present = new Set(baseProject && results.flatMap(mediaIdsIn))
      const added = resources.filter(({ mediaId }) => !present.has(mediaId))
      const uses = added.map(({ mediaId, note = null }): ResourceUse => {
        const material = media.get(mediaId)
        const place = material && placeCutaway(results, { media: material, note })
        if (!place) return { mediaId, used: false, at: [], why: null }
        const { project, at, why } = place
        return { mediaId, used: true, piece: projectIds.indexOf(project.projectId), at, why }
      })
      const isDressed = (index: number) => fill || logo || uses.some(({ piece }) => piece === index)
      for (const { project, document } of results) {
        if (isDressed(projectIds.indexOf(project.projectId)))
          await projects.write(project, document)
      }
      return uses
    },
    retitle: async (project, request) => {
      const { document } = await open(project)
      const headline = writeHeadline(project, document, request)
      if (headline !== undefined) await projects.write(project, document)
      return headline
    },
  }
}
