import { hash } from 'node:crypto'

import type { ProjectShelf } from '../projects/project-shelf.ts'
import type { StoredProject } from '../projects/stored-project.ts'
import type { RecordStore } from '../store/record-store.ts'
import { headlineIn } from './asked-headline.ts'
import { type Moment, takenOf } from './clips.ts'
import { scriptedTitleIn } from './source-title.ts'
import type { StoredRun } from './stored-run.ts'

/** What a result is made of: the same film in the same look gives the same again. */
export function makingOf({ brief, family }: StoredRun, moment: Moment): string {
  const { goal, request, format, style, resources = [] } = brief
  const film = [moment, ...(moment.sequels ?? [])].map(takenOf)
  const headline = goal === 'EDIT' && (scriptedTitleIn(request) ?? headlineIn(request))
  const material = resources.map(({ mediaId, note }) => [mediaId, note])
  const look = [goal, format.aspect, family, style?.colors, style?.logo, headline, material]
  return hash('sha256', JSON.stringify([film, look]))
}

/** The result of a conversation that shows the same, if its owner still has it. */
export const createKnownResults =
  (store: RecordStore, projects: ProjectShelf) =>
  (run: StoredRun, moment: Moment): StoredProject | undefined => {
    const making = makingOf(run, moment)
    const { userId, runId, conversationId } = run
    const alike = store
      .table<StoredRun>('runs')
      .all()
      .filter((each) => each.conversationId === conversationId && each.runId !== runId)
      .flatMap(({ makings = [], projectIds }) =>
        projectIds.filter((_, place) => makings[place] === making),
      )
    return projects
      .allOf(userId)
      .find(({ projectId, status }) => status === 'READY' && alike.includes(projectId))
  }

export type KnownResults = ReturnType<typeof createKnownResults>
