import type { EditorDocument } from '@kavrix/editor-document'

import {
  InvalidProjectDocumentError,
  type Project,
  ProjectHeadMovedError,
  type ProjectsContext,
} from '../../foundation/api/index.ts'

/** One project's revisions in memory, with the faults that a save can meet. */
export function createTestProjectService(first: EditorDocument, fields: Partial<Project> = {}) {
  const projectId = crypto.randomUUID()
  const revisions = [first]
  const faults = { isOffline: false, losesAnswer: false, refuses: false, gate: Promise.resolve() }
  let uploaded = ''
  const record = () =>
    ({
      projectId,
      collectionId: 'collection',
      headRevision: revisions.length,
      document: { url: `${revisions.length}`, expiresAt: '2999-01-01T00:00:00Z' },
      ...fields,
    }) as Project

  const projects = {
    get: async () => record(),
    revisions: async () => [{ revision: 1, author: 'AGENT' }],
    revision: async (_: string, revision: number) => ({ document: { url: `${revision}` } }),
    readDocument: async (url: string) => structuredClone(revisions[Number(url) - 1]),
    async createRevision(_: string, baseRevision: number) {
      if (faults.isOffline) throw new Error('offline')
      if (baseRevision !== revisions.length) throw new ProjectHeadMovedError(projectId)
      return { revision: baseRevision + 1, upload: {} }
    },
    async uploadRevisionDocument(_: unknown, body: string) {
      uploaded = body
      await faults.gate
    },
    async commitRevision() {
      if (faults.refuses) throw new InvalidProjectDocumentError(projectId)
      revisions.push(JSON.parse(uploaded))
      if (faults.losesAnswer) throw new Error('no answer')
      return record()
    },
  } as unknown as ProjectsContext
  return { projectId, revisions, faults, record, projects }
}
