import { readFile } from 'node:fs/promises'

import type { ProjectShelf } from '../projects/project-shelf.ts'
import { parseJson } from '../server/request.ts'
import type { Storage } from '../storage/storage.ts'
import type { StoredRender } from './stored-render.ts'

type Shelves = { projects: ProjectShelf; storage: Storage }

/** The document that a render shows, as its owner has saved it. */
export async function savedRevisionOf(
  { userId, projectId, revision }: Pick<StoredRender, 'userId' | 'projectId' | 'revision'>,
  { projects, storage }: Shelves,
): Promise<unknown> {
  const project = projects.findEvenDeleted(userId, projectId)
  const object = storage.get(projects.documentPathOf(project, revision))
  return object && parseJson(await readFile(storage.fileOf(object), 'utf8'))
}
