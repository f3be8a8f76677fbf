import type { UserEvents } from '../../events/user-events.ts'
import type { Jobs } from '../../jobs.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import type { Renders } from '../../renders/renders.ts'
import { json, NO_CONTENT, Refusal } from '../../server/answer.ts'
import { type UserRequest, type UserRoute, userRoute } from '../../server/user-route.ts'
import type { Storage } from '../../storage/storage.ts'
import type { RecordStore } from '../../store/record-store.ts'
import type { Connections } from '../connections.ts'
import { channelOf, DAY_MS, networkOf } from './post-rules.ts'
import { createPostingRoutes } from './posting-routes.ts'
import { createPublicationShelf, type StoredPublication } from './publication-shelf.ts'
import { createPublisher } from './publisher.ts'
import { createSamplePublications } from './sample-publications.ts'

export type Publications = {
  /** Fills the calendar of a new account from its projects. */
  addSamples: (userId: string) => void
  routes: UserRoute[]
}

type Collaborators = {
  store: RecordStore
  storage: Storage
  events: UserEvents
  projects: ProjectShelf
  renders: Renders
  connections: Connections
  jobs: Jobs
}

export function createPublications(collaborators: Collaborators, now: () => number): Publications {
  const shelf = createPublicationShelf(collaborators)
  const publish = createPublisher({ ...collaborators, shelf }, now)
  const samples = createSamplePublications({ ...collaborators, shelf }, now)

  const publicationIn = ({ userId, params }: UserRequest): StoredPublication =>
    shelf.find(userId, params.publicationId!)

  const path = 'socials/publications'
  return {
    addSamples: samples.add,
    routes: [
      ...createPostingRoutes({ ...collaborators, shelf, publish }, now),
      userRoute('GET', path, ({ userId, query, addresses }) => {
        const from = Date.parse(query.get('from') ?? '')
        // The last day counts whole.
        const to = Date.parse(query.get('to') ?? '') + DAY_MS
        const shown = shelf.allOf(userId).filter(({ scheduleAt, status }) => {
          const at = Date.parse(scheduleAt)
          // A bound that is missing or unreadable bounds nothing.
          return status !== 'CANCELLED' && !(at < from) && !(at >= to)
        })
        shown.sort((a, b) => Date.parse(a.scheduleAt) - Date.parse(b.scheduleAt))
        return json({
          schedulePublications: shown.map((entry) => shelf.answerOf(entry, addresses)),
        })
      }),
      userRoute('GET', `${path}/republishable`, ({ userId, query, addresses }) => {
        const failed = shelf
          .allOf(userId)
          .filter(
            (entry) =>
              entry.status === 'FAILED' &&
              networkOf(entry.platform) === query.get('socialNetwork') &&
              channelOf(entry, collaborators.connections)?.isActive,
          )
        return json({ publications: failed.map((entry) => shelf.answerOf(entry, addresses)) })
      }),
      userRoute('GET', `${path}/:publicationId`, (request) => {
        const publication = publicationIn(request)
        samples.supplyVideo(publication)
        return json(shelf.answerOf(publication, request.addresses))
      }),
      userRoute('DELETE', `${path}/:publicationId`, (request) => {
        const { id, status } = publicationIn(request)
        if (status !== 'PENDING') {
          throw new Refusal(409, 'SchedulePublicationNotCancellableException')
        }
        shelf.change(id, { status: 'CANCELLED' })
        return NO_CONTENT
      }),
    ],
  }
}
