import { randomUUID } from 'node:crypto'
import { copyFile } from 'node:fs/promises'

import { json, NO_CONTENT, Refusal } from '../server/answer.ts'
import { numberIn, optionalTextIn } from '../server/fields.ts'
import { readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { Storage } from '../storage/storage.ts'
import type { ProjectShelf } from './project-shelf.ts'
import { refuseStaleBase } from './revision-routes.ts'
import { draftPathOf, type StoredDraft, type StoredProject } from './stored-project.ts'

export function createDraftRoutes(shelf: ProjectShelf, storage: Storage): UserRoute[] {
  const projectIn = ({ userId, params }: UserRequest): StoredProject =>
    shelf.find(userId, params.projectId!)

  const draftOf = (project: StoredProject, sessionId: string): StoredDraft => {
    const draft = shelf.drafts.get(sessionId)
    if (draft?.projectId === project.projectId) return draft
    throw new Refusal(404, 'ProjectDraftNotFoundException')
  }

  const drop = async (draft: StoredDraft): Promise<void> => {
    shelf.drafts.remove(draft.sessionId)
    await storage.remove(draftPathOf(draft))
  }

  const open = async (request: UserRequest) => {
    const project = projectIn(request)
    const fields = await readFields(request)
    const baseRevision = numberIn(fields, 'baseRevision')
    const sessionId = optionalTextIn(fields, 'sessionId')
    const held = sessionId === undefined ? undefined : draftOf(project, sessionId)
    refuseStaleBase(project, baseRevision)
    const draft = held?.baseRevision === baseRevision ? held : await begin(project, held)
    return json({
      sessionId: draft.sessionId,
      baseRevision: draft.baseRevision,
      upload: storage.documentTarget(request.addresses, draftPathOf(draft)),
    })
  }

  /** A session on an older base gives way to a new one: its document no longer fits. */
  const begin = async (
    { projectId, userId, headRevision }: StoredProject,
    replaced?: StoredDraft,
  ): Promise<StoredDraft> => {
    if (replaced) await drop(replaced)
    const sessionId = randomUUID()
    return shelf.drafts.put(sessionId, { sessionId, projectId, userId, baseRevision: headRevision })
  }

  const promote = async (request: UserRequest) => {
    const project = projectIn(request)
    const fields = await readFields(request)
    const draft = draftOf(project, request.params.sessionId!)
    const baseRevision = numberIn(fields, 'baseRevision')
    refuseStaleBase(project, baseRevision)
    const uploaded = storage.get(draftPathOf(draft))
    if (!uploaded) throw new Refusal(422, 'InvalidProjectDocumentException')
    const next = shelf.reserve(project, { baseRevision, author: 'USER' })
    await storage.create(
      shelf.documentPathOf(project, next.revision),
      uploaded.contentType,
      (file) => copyFile(storage.fileOf(uploaded), file),
    )
    const promoted = await shelf.commit(project, next, optionalTextIn(fields, 'kind') ?? null)
    // The same session goes on, from the revision that it just made.
    shelf.drafts.change(draft.sessionId, { baseRevision: promoted.headRevision })
    return json(shelf.answerOf(promoted, request.addresses))
  }

  const path = 'projects/:projectId/drafts'
  return [
    userRoute('POST', path, open),
    userRoute('GET', `${path}/:sessionId`, (request) => {
      const draft = draftOf(projectIn(request), request.params.sessionId!)
      const uploaded = storage.get(draftPathOf(draft))
      if (!uploaded) throw new Refusal(404, 'ProjectDraftNotFoundException')
      const document = storage.signedUrlOf(request.addresses, uploaded.path)
      return json({ ...draft, updatedAt: uploaded.createdAt, document })
    }),
    userRoute('DELETE', `${path}/:sessionId`, async (request) => {
      await drop(draftOf(projectIn(request), request.params.sessionId!))
      return NO_CONTENT
    }),
    userRoute('POST', `${path}/:sessionId/promote`, promote),
  ]
}
