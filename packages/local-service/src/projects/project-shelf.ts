import { randomUUID } from 'node:crypto'
import { readFile, writeFile } from 'node:fs/promises'

import type { QualityAnalysis } from '@kavrix/service-records'

import type { UserEvents } from '../events/user-events.ts'
import type { Addresses } from '../server/addresses.ts'
import { Refusal } from '../server/answer.ts'
import { DOCUMENT_BUCKET, type Storage } from '../storage/storage.ts'
import type { RecordStore, Table } from '../store/record-store.ts'
import { type DocumentFacts, documentFactsOf } from './document-facts.ts'

export type StoredProject = {
  projectId: string
  userId: string
  title: string
  type: 'CLIP' | 'VIDEO_EDIT'
  width: number
  height: number
  durationMs: number | null
  headRevision: number
  collectionId: string | null
  originRunId: string | null
  originOutput: number | null
  score: number | null
  status: 'PROCESSING' | 'READY' | 'FAILED'
  /** Path of the picture in storage. */
  poster: string | null
  /** Where the document keeps its headline. */
  hook?: { kind: string; layerId: string; clipId: string }
  analysis?: QualityAnalysis
  /** The shots and faces of its source, as a path in storage. */
  detections?: { mediaId: string; contentHash: string; path: string }
  createdAt: string
  updatedAt: string
}

export type StoredRevision = {
  projectId: string
  userId: string
  revision: number
  baseRevision: number
  author: 'USER' | 'AGENT'
  kind: string | null
  /** A reserved revision becomes part of the history when it is committed. */
  isCommitted: boolean
  facts?: DocumentFacts
  createdAt: string
}

export type StoredDraft = {
  sessionId: string
  projectId: string
  userId: string
  baseRevision: number
}

export type NewProject = Pick<StoredProject, 'userId' | 'title'> & Partial<StoredProject>

export type ProjectShelf = {
  find: (userId: string, projectId: string) => StoredProject
  allOf: (userId: string) => StoredProject[]
  add: (project: NewProject) => StoredProject
  change: (projectId: string, changes: Partial<StoredProject>) => StoredProject
  remove: (project: StoredProject) => Promise<void>
  revisions: Table<StoredRevision>
  drafts: Table<StoredDraft>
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
  answerOf: (project: StoredProject, addresses: Addresses) => object
}

type Collaborators = { store: RecordStore; storage: Storage; events: UserEvents }

export function createProjectShelf(
  { store, storage, events }: Collaborators,
  now: () => number,
): ProjectShelf {
  const projects = store.table<StoredProject>('projects')
  const revisions = store.table<StoredRevision>('revisions')
  const drafts = store.table<StoredDraft>('drafts')
  const time = (): string => new Date(now()).toISOString()

  events.describe('project.updated', (projectId) => {
    const { headRevision, status } = projects.get(projectId) ?? {}
    return headRevision === undefined ? undefined : { projectId, headRevision, status }
  })

  const change = (projectId: string, changes: Partial<StoredProject>): StoredProject => {
    const project = projects.change(projectId, { updatedAt: time(), ...changes })
    events.publish(project.userId, 'project.updated', projectId)
    return project
  }

  const documentPathOf = ({ userId, projectId }: StoredProject, revision: number): string =>
    `${DOCUMENT_BUCKET}/projects/${userId}/${projectId}/revision-${revision}.json`

  const readFacts = async (path: string): Promise<DocumentFacts> => {
    const object = storage.get(path)
    if (!object) throw new Refusal(422, 'InvalidProjectDocumentException')
    return documentFactsOf(await readFile(storage.fileOf(object), 'utf8'))
  }

  const reserve: ProjectShelf['reserve'] = ({ projectId, userId }, { baseRevision, author }) => {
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
      createdAt: time(),
    })
  }

  const commit: ProjectShelf['commit'] = async (project, reserved, kind, givenFacts) => {
    const { projectId, revision, baseRevision } = reserved
    const facts = givenFacts ?? (await readFacts(documentPathOf(project, revision)))
    // Asked again here: another writer may have finished while the document was read.
    if (projects.get(projectId)?.headRevision !== baseRevision) {
      throw new Refusal(409, 'ProjectHeadMovedException')
    }
    revisions.change(revisionIdOf(projectId, revision), { isCommitted: true, kind, facts })
    return change(projectId, { headRevision: revision, status: 'READY', ...facts })
  }

  return {
    revisions,
    drafts,
    documentPathOf,
    change,
    reserve,
    commit,
    find: (userId, projectId) => {
      const project = projects.get(projectId)
      if (project?.userId === userId) return project
      throw new Refusal(404, 'ProjectNotFoundException')
    },
    allOf: (userId) => projects.all().filter((project) => project.userId === userId),
    add: (project) => {
      const projectId = randomUUID()
      return projects.put(projectId, {
        projectId,
        type: 'CLIP',
        width: 0,
        height: 0,
        durationMs: null,
        headRevision: 0,
        collectionId: null,
        originRunId: null,
        originOutput: null,
        score: null,
        status: 'PROCESSING',
        poster: null,
        createdAt: time(),
        updatedAt: time(),
        ...project,
      })
    },
    remove: async ({ projectId }) => {
      projects.remove(projectId)
      for (const { revision } of revisions.all().filter((row) => row.projectId === projectId)) {
        revisions.remove(revisionIdOf(projectId, revision))
      }
      for (const { sessionId } of drafts.all().filter((row) => row.projectId === projectId)) {
        drafts.remove(sessionId)
      }
      await storage.removeFolder(projectId)
    },
    write: async (project, document, facts) => {
      const revision = reserve(project, { baseRevision: project.headRevision, author: 'AGENT' })
      const path = documentPathOf(project, revision.revision)
      const text = JSON.stringify(document)
      await storage.create(path, 'application/json', (file) => writeFile(file, text))
      return commit(project, revision, null, facts)
    },
    answerOf: (project, addresses) => {
      const { userId: _owner, detections: _detections, poster, ...shared } = project
      return {
        ...shared,
        document: storage.signedUrlOf(addresses, documentPathOf(project, project.headRevision)),
        posterUrl: poster && storage.signedUrlOf(addresses, poster).url,
        drafts: drafts
          .all()
          .filter(
            (draft) => draft.projectId === project.projectId && storage.get(draftPathOf(draft)),
          )
          .map(({ sessionId, baseRevision }) => ({ sessionId, baseRevision })),
      }
    },
  }
}

export const draftPathOf = ({ userId, projectId, sessionId }: StoredDraft): string =>
  `${DOCUMENT_BUCKET}/drafts/${userId}/${projectId}/${sessionId}.json`

export const revisionIdOf = (projectId: string, revision: number): string =>
  `${projectId}/${revision}`
