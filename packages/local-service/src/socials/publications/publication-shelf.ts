import { randomUUID } from 'node:crypto'

import type { PublicationPlatform, PublicationStatus } from '@kavrix/service-records'

import type { UserEvents } from '../../events/user-events.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import type { Addresses } from '../../server/addresses.ts'
import { Refusal } from '../../server/answer.ts'
import type { Storage } from '../../storage/storage.ts'
import type { RecordStore } from '../../store/record-store.ts'

export type StoredPublication = {
  id: string
  userId: string
  projectId: string
  platform: PublicationPlatform
  status: PublicationStatus
  title: string
  description: string | null
  visibility: string | null
  accountName: string | null
  scheduleAt: string
  /** Path of the published video in storage. */
  video: string | null
  /** A picture of that video; a sample shows its project's. */
  poster?: string
  failedAt: string | null
  failedReason: string | null
}

export type PublicationShelf = {
  find: (userId: string, id: string) => StoredPublication
  all: () => StoredPublication[]
  allOf: (userId: string) => StoredPublication[]
  add: (publication: Omit<StoredPublication, 'id'>) => StoredPublication
  change: (id: string, changes: Partial<StoredPublication>) => StoredPublication
  answerOf: (publication: StoredPublication, addresses: Addresses) => object
}

type Collaborators = {
  store: RecordStore
  storage: Storage
  events: UserEvents
  projects: ProjectShelf
}

export function createPublicationShelf(collaborators: Collaborators): PublicationShelf {
  const { store, storage, events, projects } = collaborators
  const publications = store.table<StoredPublication>('publications')

  events.describe('publication.updated', (publicationId) => {
    const { status, platform, failedReason } = publications.get(publicationId) ?? {}
    return status && { publicationId, status, platform, reason: failedReason }
  })

  return {
    all: () => publications.all(),
    allOf: (userId) => publications.all().filter((entry) => entry.userId === userId),
    find: (userId, id) => {
      const publication = publications.get(id)
      if (publication?.userId === userId) return publication
      throw new Refusal(404, 'SchedulePublicationNotFoundException')
    },
    add: (publication) => {
      const id = randomUUID()
      return publications.put(id, { id, ...publication })
    },
    change: (id, changes) => {
      const publication = publications.change(id, changes)
      events.publish(publication.userId, 'publication.updated', id)
      return publication
    },
    answerOf: ({ userId, projectId, video, poster: own, ...shared }, addresses) => {
      const project = projects.allOf(userId).find((entry) => entry.projectId === projectId)
      const poster = own ?? project?.poster
      return {
        ...shared,
        originId: projectId,
        thumbnailPreview: poster ? storage.signedUrlOf(addresses, poster).url : null,
        videoUrl: video && storage.signedUrlOf(addresses, video).url,
      }
    },
  }
}
