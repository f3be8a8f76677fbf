import { readFile } from 'node:fs/promises'

import type { StoredMedia } from '../media/media-record.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { Transcripts } from '../media/transcripts.ts'
import { json } from '../server/answer.ts'
import { type UserRoute, userRoute } from '../server/user-route.ts'
import type { Storage } from '../storage/storage.ts'
import type { ProjectShelf } from './project-shelf.ts'

type Collaborators = {
  storage: Storage
  media: MediaShelf
  projects: ProjectShelf
  transcripts: Transcripts
}

export function createProjectTranscriptRoutes({
  storage,
  media,
  projects,
  transcripts,
}: Collaborators): UserRoute[] {
  /** First those that it was made of or that were uploaded for it, then those that were put in. */
  const filmsOf = async (userId: string, projectId: string): Promise<StoredMedia[]> => {
    const project = projects.get(userId, projectId)
    const document = project && (await storage.ready(projects.latestPathOf(project)))
    const text = document ? await readFile(storage.fileOf(document), 'utf8') : ''
    const films = media.allOf(userId)
    const isOwn = ({ projectIds }: StoredMedia): boolean => projectIds.includes(projectId)
    const added = films.filter((film) => !isOwn(film) && text.includes(film.source))
    return [...films.filter(isOwn), ...added]
  }

  return [
    userRoute('GET', 'projects/:projectId/transcripts', async ({ userId, params, addresses }) => {
      const films = await filmsOf(userId, params.projectId!)
      return json({ transcripts: films.map((film) => transcripts.answerOf(film, addresses)) })
    }),
  ]
}
