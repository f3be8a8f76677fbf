import { readFile, writeFile } from 'node:fs/promises'

import { Refusal } from '../server/answer.ts'
import { DOCUMENT_BUCKET, type Storage } from '../storage/storage.ts'
import type { RecordStore, Table } from '../store/record-store.ts'
import { type DocumentFacts, documentFactsOf } from './document-facts.ts'
import { revisionIdOf, type StoredProject, type StoredRevision } from './stored-project.ts'

/** The revisions of all projects, with their documents. */
export type ProjectHistory = {
  revisions: Table<StoredRevision>
  documentPathOf: (project: StoredProject, revision: number) => string
  /** Reserves the next number of the history. */
  reserve: (
    project: StoredProject,
    revision: Pick<StoredRevision, 'baseRevision' | 'author'>,
  ) => StoredRevision
  /** Makes a revision whose document lies in storage the project's newest. */
  commit: (
    project: StoredProject,
    revision: StoredRevision,
    kind: string | null,
    /** Of a document that is known already, and may be of the older editor's format. */
    facts?: DocumentFacts,
  ) => Promise<StoredProject>
  /** Writes a document as the assistant's newest revision; one of another format brings its facts. */
  write: (project: StoredProject, document: object, facts?: DocumentFacts) => Promise<StoredProject>
  /** Tells of every revision that becomes a project's newest one. */
  onRevision: (listener: RevisionListener) => void
}

type RevisionListener = (project: StoredProject, author: StoredRevision['author']) => void

type Collaborators = {
  store: RecordStore
  storage: Storage
  projects: Table<StoredProject>
  /** Changes a project and tells its owner's pages. */
  change: (projectId: string, changes: Partial<StoredProject>) => StoredProject
}

export function createProjectHistory(
  { store, storage, projects, change }: Collaborators,
  now: () => number,
): ProjectHistory {
  const revisions = store.table<StoredRevision>('revisions')
  const listeners: RevisionListener[] = []

  const documentPathOf = ({ userId, projectId }: StoredProject, revision: number): string =>
    `${DOCUMENT_BUCKET}/projects/${userId}/${projectId}/revision-${revision}.json`

  const readFacts = async (path: string): Promise<DocumentFacts> => {
    const object = storage.get(path)
    if (!object) throw new Refusal(422, 'InvalidProjectDocumentException')
    return documentFactsOf(await readFile(storage.fileOf(object), 'utf8'))
  }

  const reserve: ProjectHistory['reserve'] = ({ projectId, userId }, { baseRevision, author }) => {
    const numbers = revisions
      .all()
      .filter((row) => row.projectId === projectId)
      .map(({ revision }) => revision)
    const revision = Math.max(0, ...numbers) + 1
    return revisions.put(revisionIdOf(projectId, revision), {
      projectId,
      userId,
      revision,
      baseRevision,
      author,
      kind: null,
      isCommitted: false,
      createdAt: new Date(now()).toISOString(),
    })
  }

  const commit: ProjectHistory['commit'] = async (project, reserved, kind, givenFacts) => {
    const { projectId, revision, baseRevision, author } = reserved
    const facts = givenFacts ?? (await readFacts(documentPathOf(project, revision)))
    // Asked again here: another writer may have finished while the document was read.
    if (projects.get(projectId)?.headRevision !== baseRevision) {
      throw new Refusal(409, 'ProjectHeadMovedException')
    }
    revisions.change(revisionIdOf(projectId, revision), { isCommitted: true, kind, facts })
    const changed = change(projectId, { headRevision: revision, status: 'READY', ...facts })
    for (const listener of listeners) listener(changed, author)
    return changed
  }

  return {
    revisions,
    documentPathOf,
    reserve,
    commit,
    onRevision: (listener) => void listeners.push(listener),
    write: async (project, document, facts) => {
      const revision = reserve(project, { baseRevision: project.headRevision, author: 'AGENT' })
      const path = documentPathOf(project, revision.revision)
      const text = JSON.stringify(document)
      await storage.create(path, 'application/json', (file) => writeFile(file, text))
      return commit(project, revision, null, facts)
    },
  }
}
