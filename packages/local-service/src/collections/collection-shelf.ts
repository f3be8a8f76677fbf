import { randomUUID } from 'node:crypto'

import type { UserEvents } from '../events/user-events.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import { revisionIdOf, type StoredProject } from '../projects/stored-project.ts'
import type { Addresses } from '../server/addresses.ts'
import { Refusal } from '../server/answer.ts'
import type { Storage } from '../storage/storage.ts'
import type { RecordStore } from '../store/record-store.ts'

export type StoredCollection = {
  collectionId: string
  userId: string
  title: string
  folderId: string | null
  status: 'PROCESSING' | 'PARTIAL' | 'COMPLETE' | 'FAILED' | 'CANCELLED'
  expectedOutputs: number
  activeRunId: string | null
  originConversationId: string | null
  originRunId: string | null
  viewedAt: string | null
  createdAt: string
  updatedAt: string
}

export type NewCollection = Pick<StoredCollection, 'userId' | 'title'> & Partial<StoredCollection>

export type CollectionShelf = {
  find: (userId: string, collectionId: string) => StoredCollection
  allOf: (userId: string) => StoredCollection[]
  /** What has been made and can be opened. */
  resultsIn: (collection: StoredCollection) => StoredProject[]
  add: (collection: NewCollection) => StoredCollection
  change: (collectionId: string, changes: Partial<StoredCollection>) => StoredCollection
  /** Where it lies, and who has seen it, is no edit: its date stays. */
  note: (
    collection: StoredCollection,
    facts: Partial<Pick<StoredCollection, 'folderId' | 'viewedAt'>>,
  ) => StoredCollection
  /** Removes the collection and the projects in it. */
  remove: (collection: StoredCollection) => void
  answerOf: (collection: StoredCollection, addresses: Addresses) => object
}

type Collaborators = {
  store: RecordStore
  storage: Storage
  events: UserEvents
  projects: ProjectShelf
}

export function createCollectionShelf(
  { store, storage, events, projects }: Collaborators,
  now: () => number,
): CollectionShelf {
  const collections = store.table<StoredCollection>('collections')
  const time = (): string => new Date(now()).toISOString()

  events.describe('collection.updated', (collectionId) => {
    const collection = collections.get(collectionId)
    if (!collection) return undefined
    return { collectionId, status: collection.status, activeRunId: collection.activeRunId }
  })

  const projectsIn = ({ userId, collectionId }: StoredCollection) =>
    projects.allOf(userId).filter((project) => project.collectionId === collectionId)

  /** When its owner last saved one of its projects. */
  const savedAtIn = (inside: StoredProject[]): string[] =>
    inside.flatMap(({ projectId, headRevision }) => {
      const head = projects.revisions.get(revisionIdOf(projectId, headRevision))
      return head?.author === 'USER' ? [head.createdAt] : []
    })

  const resultsIn = (collection: StoredCollection): StoredProject[] =>
    projectsIn(collection).filter(({ status }) => status === 'READY')

  const change: CollectionShelf['change'] = (collectionId, changes) => {
    const collection = collections.change(collectionId, { updatedAt: time(), ...changes })
    events.publish(collection.userId, 'collection.updated', collectionId)
    return collection
  }

  return {
    resultsIn,
    allOf: (userId) => collections.all().filter((collection) => collection.userId === userId),
    find: (userId, collectionId) => {
      const collection = collections.get(collectionId)
      if (collection?.userId === userId) return collection
      throw new Refusal(404, 'CollectionNotFoundException')
    },
    add: (collection) => {
      const collectionId = randomUUID()
      return collections.put(collectionId, {
        collectionId,
        folderId: null,
        status: 'COMPLETE',
        expectedOutputs: 0,
        activeRunId: null,
        originConversationId: null,
        originRunId: null,
        viewedAt: null,
        createdAt: time(),
        updatedAt: time(),
        ...collection,
      })
    },
    change,
    note: ({ collectionId, updatedAt }, facts) => change(collectionId, { ...facts, updatedAt }),
    remove: (collection) => {
      if (collection.status === 'PROCESSING' || collection.activeRunId) {
        throw new Refusal(409, 'CollectionInProgressException')
      }
      collections.remove(collection.collectionId)
      for (const project of projectsIn(collection)) projects.remove(project)
    },
    answerOf: (collection, addresses) => {
      const { userId: _owner, viewedAt: _viewedAt, ...shared } = collection
      const inside = projectsIn(collection)
      const poster = inside.find((project) => project.poster)?.poster
      return {
        ...shared,
        updatedAt: [collection.updatedAt, ...savedAtIn(inside)].toSorted().at(-1),
        projectCount: inside.length,
        deliveredOutputs: resultsIn(collection).length,
        posterUrl: poster ? storage.signedUrlOf(addresses, poster).url : null,
      }
    },
  }
}
