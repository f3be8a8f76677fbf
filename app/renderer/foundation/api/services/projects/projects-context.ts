import type { UploadTarget } from '@kavrix/service-records'
import type {
  DraftAnswer,
  DraftSession,
  NewRevision,
  Project,
  ProjectDraft,
  ProjectRevision,
  ProjectsPage,
} from '@kavrix/service-records'

import { dataOf } from '../../answer.ts'
import type { ApiTransport } from '../../api-transport.ts'
import { path } from '../path.ts'
import {
  DraftUploadFailedError,
  ProjectDocumentUnreadableError,
  RevisionUploadFailedError,
  unlessDraftWritten,
  unlessProjectExists,
  unlessRevisionExists,
  unlessWritten,
} from './project-errors.ts'
import { putDocument, readDocument, type StorageOptions } from './storage-documents.ts'

export type ProjectsQuery = { cursor?: string; limit?: number; type?: string }

export type DraftPromotion = { baseRevision: number; kind: 'SAVE' | 'CHECKPOINT' }

export type ProjectsContext = ReturnType<typeof createProjectsContext>

export function createProjectsContext({ http }: Pick<ApiTransport, 'http'>) {
  return {
    list: ({ cursor, limit, type }: ProjectsQuery = {}) =>
      http.get<ProjectsPage>('projects', { query: { cursor, limit, type } }).then(dataOf),

    get: (projectId: string) =>
      http.get<Project>(path`projects/${projectId}`).then(dataOf, unlessProjectExists(projectId)),

    revisions: (projectId: string) =>
      http
        .get<{ revisions: ProjectRevision[] }>(path`projects/${projectId}/revisions`)
        .then(({ data }) => data.revisions, unlessProjectExists(projectId)),

    revision: (projectId: string, revision: number) =>
      http
        .get<ProjectRevision>(path`projects/${projectId}/revisions/${revision}`)
        .then(dataOf, unlessRevisionExists(projectId, revision)),

    async remove(projectId: string): Promise<void> {
      await http.delete(path`projects/${projectId}`).catch(unlessProjectExists(projectId))
    },

    /** Reserves the next revision: its document is uploaded, then committed. */
    createRevision: (projectId: string, baseRevision: number) =>
      http
        .post<NewRevision>(path`projects/${projectId}/revisions`, { baseRevision })
        .then(dataOf, unlessWritten(projectId)),

    uploadRevisionDocument: (target: UploadTarget, body: string): Promise<void> =>
      putDocument(target, body, (status, cause) => new RevisionUploadFailedError(status, cause)),

    commitRevision: (projectId: string, revision: number, kind?: 'CHECKPOINT') =>
      http
        .post<Project>(path`projects/${projectId}/revisions/${revision}/commit`, kind && { kind })
        .then(dataOf, unlessWritten(projectId)),

    /** A session id reopens that draft with a fresh target. */
    async openDraft(
      projectId: string,
      baseRevision: number,
      sessionId?: string,
    ): Promise<DraftSession> {
      const { data, headers } = await http
        .post<DraftAnswer>(path`projects/${projectId}/drafts`, { baseRevision, sessionId })
        .catch(
          sessionId === undefined
            ? unlessWritten(projectId)
            : unlessDraftWritten(projectId, sessionId),
        )
      return { ...data, servedAt: headers.get('date'), receivedAt: Date.now() }
    },

    readDraft: (projectId: string, sessionId: string) =>
      http
        .get<ProjectDraft>(path`projects/${projectId}/drafts/${sessionId}`)
        .then(dataOf, unlessDraftWritten(projectId, sessionId)),

    putDraft: (target: UploadTarget, body: string, options?: StorageOptions): Promise<void> =>
      putDocument(
        target,
        body,
        (status, cause) => new DraftUploadFailedError(status, cause),
        options,
      ),

    /** Makes the draft the project's new head. */
    promoteDraft: (projectId: string, sessionId: string, promotion: DraftPromotion) =>
      http
        .post<Project>(path`projects/${projectId}/drafts/${sessionId}/promote`, promotion)
        .then(dataOf, unlessDraftWritten(projectId, sessionId)),

    async discardDraft(projectId: string, sessionId: string): Promise<void> {
      await http
        .delete(path`projects/${projectId}/drafts/${sessionId}`)
        .catch(unlessDraftWritten(projectId, sessionId))
    },

    restoreRevision: (projectId: string, revision: number, baseRevision: number) =>
      http
        .post<Project>(path`projects/${projectId}/revisions/${revision}/restore`, { baseRevision })
        .catch(unlessRevisionExists(projectId, revision))
        .then(dataOf, unlessWritten(projectId)),

    readDocument: (url: string, signal?: AbortSignal): Promise<unknown> =>
      readDocument(
        url,
        (status, cause) => new ProjectDocumentUnreadableError(status, cause),
        signal,
      ),
  }
}
