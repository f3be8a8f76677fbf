import { readFile } from 'node:fs/promises'

import { titlesIn } from '../choosing/index.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import { aspectOf, HEADLINE, headlineOf } from '../projects/clip-document.ts'
import { clipWordsOf } from '../projects/clip-words.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import type { StoredProject } from '../projects/stored-project.ts'
import type { Storage } from '../storage/storage.ts'
import { headlineIn } from './asked-headline.ts'
import { placeCutaway } from './cutaways.ts'
import type { ResourceUse, StoredRun } from './stored-run.ts'

/** What runs change in results that exist; each change is a revision. */
export type Finishing = {
  /** Brings the brand's colour and the brief's pictures and clips into a run's results. */
  dress: (run: StoredRun) => Promise<ResourceUse[]>
  /**
   * Whatever was asked for, the headline changes: to the words that the request gives, or else to
   * something that is said. Answers the new one, if there is any.
   */
  retitle: (project: StoredProject, request: string) => Promise<string | undefined>
}

type Clip = { id: string; text?: { value: string; runs?: { style: object }[] } }

/** As much of a document as is changed here. */
type Document = {
  project?: {
    captions?: { activeWord?: object }
    timeline: { layers: { id: string; clips: Clip[] }[] }
  }
  media?: object[]
}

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
    dress: async ({ userId, projectIds, brief: { resources = [], style } }) => {
      const fill = style?.colors?.find((color) => /^#[\da-f]{6}$/i.test(color))
      if (!fill && resources.length === 0) return []
      const results = await Promise.all(
        projects
          .allOf(userId)
          .filter(({ projectId }) => projectIds.includes(projectId))
          .map(open),
      )
      const uses = resources.map(({ mediaId, note = null }): ResourceUse => {
        const material = media.get(mediaId)
        const place = material && placeCutaway(results, { media: material, note })
        if (!place) return { mediaId, used: false, at: [], why: null }
        const { project, at, why } = place
        return { mediaId, used: true, piece: projectIds.indexOf(project.projectId), at, why }
      })
      for (const { project, document } of results) {
        if (fill && document.project?.captions) document.project.captions.activeWord = { fill }
        await projects.write(project, document)
      }
      return uses
    },
    retitle: async (project, request) => {
      const { document } = await open(project)
      const row = document.project?.timeline.layers.find(({ id }) => id === HEADLINE.layerId)
      const text = row?.clips.find(({ id }) => id === HEADLINE.clipId)?.text
      const headline =
        headlineIn(request) ??
        titlesIn(clipWordsOf(document)).find((title) => title !== text?.value)
      if (headline !== undefined) {
        if (text) {
          text.value = headline
          text.runs = text.runs
            ?.slice(0, 1)
            .map(({ style }) => ({ start: 0, end: headline.length, style }))
        } else row?.clips.push(headlineFor(project, headline))
      }
      await projects.write(project, document)
      return headline
    },
  }
}

/** For a clip in which nobody speaks, and which has none yet. */
function headlineFor({ width, height, durationMs }: StoredProject, title: string): Clip {
  const whole = { startMs: 0, endMs: durationMs ?? 0 }
  return headlineOf(
    { title, ...whole, aspect: aspectOf({ width, height }) },
    { ...whole, cells: [] },
  )
}
