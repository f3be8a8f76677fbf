import { randomUUID } from 'node:crypto'

import type { UserEvents } from '../events/user-events.ts'
import type { Jobs } from '../jobs.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import type { Renders } from '../renders/renders.ts'
import type { Addresses } from '../server/addresses.ts'
import { json, NO_CONTENT, Refusal } from '../server/answer.ts'
import { type Fields, isFields, optionalTextIn, textIn } from '../server/fields.ts'
import { readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { Storage } from '../storage/storage.ts'
import type { RecordStore } from '../store/record-store.ts'
import type { Connections } from './connections.ts'
import { checkDuration, checkLimits, checkLink, DAY_MS, limitsOf, networkOf } from './post-rules.ts'
import { type Platform, SOCIAL_CONTENT } from './social-content.ts'

type StoredPublication = {
  id: string
  userId: string
  projectId: string
  platform: Platform
  status: 'PENDING' | 'PUBLISHING' | 'SUCCEEDED' | 'FAILED' | 'CANCELLED'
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

/** The part of a request that carries a platform's own fields, and what it stands for. */
const PLATFORM_PARTS: Record<string, Platform> = {
  tiktokData: 'TIKTOK',
  youtubeData: 'YOUTUBE_SHORTS',
  youtubeVideoData: 'YOUTUBE_VIDEOS',
  instagramReelData: 'INSTAGRAM_REEL',
  instagramStoryData: 'INSTAGRAM_STORY',
}
const TIKTOK_VISIBILITIES = new Map<unknown, string>([
  ['PUBLIC_TO_EVERYONE', 'public'],
  ['MUTUAL_FOLLOW_FRIENDS', 'friends'],
  ['FOLLOWER_OF_CREATOR', 'followers'],
  ['SELF_ONLY', 'private'],
])
const HOUR_MS = 3_600_000
const SCHEDULE_CHECK_MS = 1_000
const DISCONNECTED = 'SOCIAL_NETWORK_DISCONNECTED'

export function createPublications(collaborators: Collaborators, now: () => number): Publications {
  const { store, storage, events, projects, renders, connections, jobs } = collaborators
  const publications = store.table<StoredPublication>('publications')
  const time = (): string => new Date(now()).toISOString()

  const change = (id: string, changes: Partial<StoredPublication>): StoredPublication => {
    const publication = publications.change(id, changes)
    events.publish(publication.userId, 'publication.updated', id)
    return publication
  }

  events.describe('publication.updated', (publicationId) => {
    const { status, platform, failedReason } = publications.get(publicationId) ?? {}
    return status && { publicationId, status, platform, reason: failedReason }
  })

  const publish = ({ id }: StoredPublication): void => {
    change(id, { status: 'PUBLISHING' })
    jobs.run('A publication', async () => {
      await jobs.pause(5)
      const { userId, platform } = publications.get(id)!
      const isLinked = connections.linkOf(userId, networkOf(platform))?.isActive
      const failure = { failedAt: time(), failedReason: DISCONNECTED }
      change(id, isLinked ? { status: 'SUCCEEDED' } : { status: 'FAILED', ...failure })
    })
  }

  // What the last stop of the service interrupted is sent again.
  for (const entry of publications.all()) if (entry.status === 'PUBLISHING') publish(entry)

  const sendDue = (): void => {
    for (const entry of publications.all()) {
      if (entry.status === 'PENDING' && Date.parse(entry.scheduleAt) <= now()) publish(entry)
    }
  }
  // Looking at the clock again and again also holds when the computer has slept.
  const clock = setInterval(sendDue, SCHEDULE_CHECK_MS).unref()
  jobs.signal.addEventListener('abort', () => clearInterval(clock))

  const allOf = (userId: string): StoredPublication[] =>
    publications.all().filter((entry) => entry.userId === userId)

  const limitsAt = (userId: string, platform: Platform, scheduleAt?: string | null) => {
    const times = allOf(userId)
      .filter((entry) => entry.platform === platform)
      .filter(({ status }) => status !== 'FAILED' && status !== 'CANCELLED')
      .map((entry) => Date.parse(entry.scheduleAt))
    return limitsOf(platform, times, Date.parse(scheduleAt ?? '') || now())
  }

  const filming = new Set<string>()
  /** A sample has no video until somebody looks at it. */
  const supplyVideo = ({ id, userId, projectId, video }: StoredPublication): void => {
    if (video || filming.has(id)) return
    filming.add(id)
    jobs.run('The video of a sample post', async () => {
      try {
        const isKept = projects.allOf(userId).some((project) => project.projectId === projectId)
        const rendered = isKept && (await renders.videoOf(userId, projectId))
        if (rendered) change(id, { video: rendered })
      } finally {
        filming.delete(id)
      }
    })
  }

  const publicationIn = ({ userId, params }: UserRequest): StoredPublication => {
    const publication = allOf(userId).find(({ id }) => id === params.publicationId)
    if (!publication) throw new Refusal(404, 'SchedulePublicationNotFoundException')
    return publication
  }

  const answerOf = (publication: StoredPublication, addresses: Addresses) => {
    const { userId, projectId, video, poster: own, ...shared } = publication
    const project = projects.allOf(userId).find((entry) => entry.projectId === projectId)
    const poster = own ?? project?.poster
    return {
      ...shared,
      originId: projectId,
      thumbnailPreview: poster ? storage.signedUrlOf(addresses, poster).url : null,
      videoUrl: video && storage.signedUrlOf(addresses, video).url,
    }
  }

  const create = async (request: UserRequest) => {
    const { userId } = request
    const fields = await readFields(request)
    const render = renders.find(userId, textIn(fields, 'renderId'))
    if (!render.video) throw new Refusal(409, 'RenderNotReadyException')
    const part = Object.keys(PLATFORM_PARTS).find((name) => isFields(fields[name]))
    if (!part) throw new Refusal(400, 'InvalidPublicationException')
    const platform = PLATFORM_PARTS[part]!
    const link = connections.linkOf(userId, networkOf(platform))
    const scheduleAt = scheduleIn(fields)
    checkLink(platform, link)
    if (render.seconds !== undefined) checkDuration(platform, render.seconds)
    checkLimits(limitsAt(userId, platform, scheduleAt))
    const project = projects.find(userId, render.projectId)
    const id = randomUUID()
    const publication = publications.put(id, {
      id,
      userId,
      platform,
      projectId: project.projectId,
      accountName: link.displayName,
      status: 'PENDING',
      scheduleAt: scheduleAt ?? time(),
      video: render.video,
      poster: render.poster,
      failedAt: null,
      failedReason: null,
      ...textsOf(fields[part] as Fields, project.title),
    })
    if (!scheduleAt) publish(publication)
    return json({ publications: [answerOf(publications.get(id)!, request.addresses)] }, 201)
  }

  const limits = ({ userId, query }: UserRequest) => {
    const platform = Object.values(PLATFORM_PARTS).find((name) => name === query.get('platform'))
    if (!platform) throw new Refusal(400, 'UnsupportedSocialNetworkException')
    return json(limitsAt(userId, platform, query.get('scheduleAt')))
  }

  const path = 'socials/publications'
  return {
    addSamples: (userId) => {
      const posted = projects.allOf(userId)
      for (const [index, sample] of SOCIAL_CONTENT.publications.entries()) {
        const { platform, status, hoursFromNow } = sample
        const { projectId, title } = posted[index % posted.length]!
        const id = randomUUID()
        const scheduleAt = new Date(now() + hoursFromNow * HOUR_MS).toISOString()
        const hasFailed = status === 'FAILED'
        publications.put(id, {
          id,
          userId,
          projectId,
          platform,
          status,
          title,
          description: null,
          visibility: 'public',
          accountName: connections.linkOf(userId, networkOf(platform))?.displayName ?? null,
          scheduleAt,
          video: null,
          failedAt: hasFailed ? scheduleAt : null,
          failedReason: hasFailed ? DISCONNECTED : null,
        })
      }
    },
    routes: [
      userRoute('GET', path, ({ userId, query, addresses }) => {
        const from = Date.parse(query.get('from') ?? '')
        // The last day counts whole.
        const to = Date.parse(query.get('to') ?? '') + DAY_MS
        const shown = allOf(userId).filter(({ scheduleAt, status }) => {
          const at = Date.parse(scheduleAt)
          // A bound that is missing or unreadable bounds nothing.
          return status !== 'CANCELLED' && !(at < from) && !(at >= to)
        })
        shown.sort((a, b) => Date.parse(a.scheduleAt) - Date.parse(b.scheduleAt))
        return json({ schedulePublications: shown.map((entry) => answerOf(entry, addresses)) })
      }),
      userRoute('POST', path, create),
      userRoute('GET', `${path}/limits`, limits),
      userRoute('GET', `${path}/republishable`, ({ userId, query, addresses }) => {
        const failed = allOf(userId).filter(
          ({ status, platform }) =>
            status === 'FAILED' && networkOf(platform) === query.get('socialNetwork'),
        )
        return json({ publications: failed.map((entry) => answerOf(entry, addresses)) })
      }),
      userRoute('GET', `${path}/:publicationId`, (request) => {
        const publication = publicationIn(request)
        supplyVideo(publication)
        return json(answerOf(publication, request.addresses))
      }),
      userRoute('DELETE', `${path}/:publicationId`, (request) => {
        const { id, status } = publicationIn(request)
        if (status !== 'PENDING') {
          throw new Refusal(409, 'SchedulePublicationNotCancellableException')
        }
        change(id, { status: 'CANCELLED' })
        return NO_CONTENT
      }),
      userRoute('POST', `${path}/:publicationId/republish`, async (request) => {
        const scheduleAt = scheduleIn(await readFields(request))
        const { id, status, userId, platform } = publicationIn(request)
        if (status !== 'FAILED') {
          throw new Refusal(400, 'SchedulePublicationNotRepublishableException')
        }
        checkLimits(limitsAt(userId, platform, scheduleAt))
        const again = { status: 'PENDING', failedAt: null, failedReason: null } as const
        const publication = change(id, { ...again, scheduleAt: scheduleAt ?? time() })
        if (!scheduleAt) publish(publication)
        return NO_CONTENT
      }),
    ],
  }
}

function scheduleIn(fields: Fields): string | undefined {
  const scheduleAt = optionalTextIn(fields, 'scheduleAt')
  if (scheduleAt === undefined || !Number.isNaN(Date.parse(scheduleAt))) return scheduleAt
  throw new Refusal(400, 'InvalidPublicationException', { field: 'scheduleAt' })
}

/** The texts of a platform's part; a post without a title is listed under its project's. */
const textsOf = (part: Fields, fallback: string) => ({
  title: optionalTextIn(part, 'title') || optionalTextIn(part, 'caption') || fallback,
  description: optionalTextIn(part, 'description') ?? null,
  visibility:
    optionalTextIn(part, 'visibility') ?? TIKTOK_VISIBILITIES.get(part.privacyLevel) ?? null,
})
