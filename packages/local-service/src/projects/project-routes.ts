import { json, NO_CONTENT } from '../server/answer.ts'
import { textIn } from '../server/fields.ts'
import { matchesSearch, pageOf } from '../server/paging.ts'
import { readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { Storage } from '../storage/storage.ts'
import type { ProjectShelf } from './project-shelf.ts'
import type { StoredProject } from './stored-project.ts'

export function createProjectRoutes(shelf: ProjectShelf, storage: Storage): UserRoute[] {
  const projectIn = ({ userId, params }: UserRequest): StoredProject =>
    shelf.find(userId, params.projectId!)

  const list = ({ userId, query, addresses }: UserRequest) => {
    const [type, collectionId] = [query.get('type'), query.get('collectionId')]
    const matching = shelf
      .allOf(userId)
      .filter(
        (project) =>
          (!type || project.type === type) &&
          (!collectionId || project.collectionId === collectionId) &&
          matchesSearch(project.title, query.get('search')),
      )
    const keyOf = ({ createdAt, projectId }: StoredProject) => `${createdAt}~${projectId}`
    const { rows, nextCursor } = pageOf(matching, query, { keyOf })
    return json({ projects: rows.map((row) => shelf.answerOf(row, addresses)), nextCursor })
  }

  return [
    userRoute('GET', 'projects', list),
    userRoute('GET', 'projects/:projectId', (request) =>
      json(shelf.answerOf(projectIn(request), request.addresses)),
    ),
    userRoute('PATCH', 'projects/:projectId', async (request) => {
      const title = textIn(await readFields(request), 'title')
      const project = shelf.change(projectIn(request).projectId, { title, isNamed: true })
      return json(shelf.answerOf(project, request.addresses))
    }),
    userRoute('DELETE', 'projects/:projectId', (request) => {
      shelf.remove(projectIn(request))
      return NO_CONTENT
    }),
    userRoute('GET', 'projects/:projectId/detections', (request) => {
      const { detections } = projectIn(request)
      if (!detections) return json({ detections: [] })
      const { path, ...media } = detections
      const { url } = storage.signedUrlOf(request.addresses, path)
      return json({ detections: [{ ...media, url }] })
    }),
  ]
}
