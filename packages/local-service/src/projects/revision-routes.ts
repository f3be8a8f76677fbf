import { copyFile } from 'node:fs/promises'

import type { Addresses } from '../server/addresses.ts'
import { json, Refusal } from '../server/answer.ts'
import { numberIn, optionalTextIn } from '../server/fields.ts'
import { readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { Storage } from '../storage/storage.ts'
import type { ProjectShelf } from './project-shelf.ts'
import { revisionIdOf, type StoredProject, type StoredRevision } from './stored-project.ts'

/** A write starts from the newest revision, and never while the assistant writes. */
export function refuseStaleBase(project: StoredProject, baseRevision: number): void {
  if (project.status === 'PROCESSING') throw new Refusal(409, 'ProjectBusyException')
  if (baseRevision !== project.headRevision) throw new Refusal(409, 'ProjectHeadMovedException')
}

export function createRevisionRoutes(shelf: ProjectShelf, storage: Storage): UserRoute[] {
  const projectIn = ({ userId, params }: UserRequest): StoredProject =>
    shelf.find(userId, params.projectId!)

  const revisionIn = ({ params }: UserRequest): StoredRevision => {
    const id = revisionIdOf(params.projectId!, Number(params.revision))
    const revision = shelf.revisions.get(id)
    if (!revision) throw new Refusal(404, 'ProjectRevisionNotFoundException')
    return revision
  }

  const committedIn = (request: UserRequest): StoredRevision => {
    const revision = revisionIn(request)
    if (!revision.isCommitted) throw new Refusal(404, 'ProjectRevisionNotFoundException')
    return revision
  }

  const answerOf = (project: StoredProject, row: StoredRevision, addresses: Addresses) => ({
    revision: row.revision,
    author: row.author,
    kind: row.kind,
    createdAt: row.createdAt,
    document: storage.signedUrlOf(addresses, shelf.documentPathOf(project, row.revision)),
  })

  const restore = async (request: UserRequest) => {
    const project = projectIn(request)
    const restored = committedIn(request)
    const baseRevision = numberIn(await readFields(request), 'baseRevision')
    refuseStaleBase(project, baseRevision)
    const next = shelf.reserve(project, { baseRevision, author: 'USER' })
    const source = storage.get(shelf.documentPathOf(project, restored.revision))!
    const target = shelf.documentPathOf(project, next.revision)
    await storage.create(target, source.contentType, (file) =>
      copyFile(storage.fileOf(source), file),
    )
    const head = await shelf.commit(project, next, 'RESTORE', restored.facts)
    return json(shelf.answerOf(head, request.addresses))
  }

  const path = 'projects/:projectId/revisions'
  return [
    userRoute('GET', path, (request) => {
      const project = projectIn(request)
      const history = shelf.revisions
        .all()
        .filter((row) => row.projectId === project.projectId && row.isCommitted)
      return json({ revisions: history.map((row) => answerOf(project, row, request.addresses)) })
    }),
    userRoute('POST', path, async (request) => {
      const project = projectIn(request)
      const baseRevision = numberIn(await readFields(request), 'baseRevision')
      refuseStaleBase(project, baseRevision)
      const { revision } = shelf.reserve(project, { baseRevision, author: 'USER' })
      const document = shelf.documentPathOf(project, revision)
      return json({ revision, upload: storage.documentTarget(request.addresses, document) })
    }),
    userRoute('GET', `${path}/:revision`, (request) =>
      json(answerOf(projectIn(request), committedIn(request), request.addresses)),
    ),
    userRoute('POST', `${path}/:revision/commit`, async (request) => {
      const kind = optionalTextIn(await readFields(request), 'kind') ?? null
      const [project, revision] = [projectIn(request), revisionIn(request)]
      // A commit whose answer was lost comes a second time.
      if (!revision.isCommitted) {
        refuseStaleBase(project, revision.baseRevision)
        await shelf.commit(project, revision, kind)
      }
      return json(shelf.answerOf(projectIn(request), request.addresses))
    }),
    userRoute('POST', `${path}/:revision/restore`, restore),
  ]
}
