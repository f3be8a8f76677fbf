import type { PublicationPlatform } from '@kavrix/service-records'

import type { ProjectShelf } from '../../projects/project-shelf.ts'
import type { Renders } from '../../renders/renders.ts'
import { json, NO_CONTENT, Refusal } from '../../server/answer.ts'
import { textIn } from '../../server/fields.ts'
import { readFields } from '../../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../../server/user-route.ts'
import type { Connections } from '../connections.ts'
import { platformIn, platformPartIn, scheduleIn, textsOf } from './post-fields.ts'
import {
  channelOf,
  checkDuration,
  checkLimits,
  checkLink,
  limitsOf,
  networkOf,
} from './post-rules.ts'
import type { PublicationShelf } from './publication-shelf.ts'
import type { Publish } from './publisher.ts'

type Collaborators = {
  shelf: PublicationShelf
  projects: ProjectShelf
  renders: Renders
  connections: Connections
  publish: Publish
}

/** Posts go out within the networks' rules, at once or at a time. */
export function createPostingRoutes(
  { shelf, projects, renders, connections, publish }: Collaborators,
  now: () => number,
): UserRoute[] {
  const time = (): string => new Date(now()).toISOString()

  const limitsAt = (userId: string, platform: PublicationPlatform, scheduleAt?: string | null) => {
    const times = shelf
      .allOf(userId)
      .filter((entry) => entry.platform === platform)
      .filter(({ status }) => status !== 'FAILED' && status !== 'CANCELLED')
      .map((entry) => Date.parse(entry.scheduleAt))
    return limitsOf(platform, times, Date.parse(scheduleAt ?? '') || now())
  }

  const create = async (request: UserRequest) => {
    const { userId } = request
    const fields = await readFields(request)
    const render = renders.find(userId, textIn(fields, 'renderId'))
    if (!render.video) throw new Refusal(409, 'RenderNotReadyException')
    const { platform, part } = platformPartIn(fields)
    const link = connections.linkOf(userId, networkOf(platform))
    const scheduleAt = scheduleIn(fields)
    checkLink(platform, link)
    if (render.seconds !== undefined) checkDuration(platform, render.seconds)
    checkLimits(limitsAt(userId, platform, scheduleAt))
    const { projectId, title } = projects.findEvenDeleted(userId, render.projectId)
    const publication = shelf.add({
      userId,
      platform,
      projectId,
      accountName: link.displayName,
      status: 'PENDING',
      scheduleAt: scheduleAt ?? time(),
      video: render.video,
      poster: render.poster,
      failedAt: null,
      failedReason: null,
      ...textsOf(part, title),
    })
    if (!scheduleAt) publish(publication)
    const added = shelf.find(userId, publication.id)
    return json({ publications: [shelf.answerOf(added, request.addresses)] }, 201)
  }

  const republish = async (request: UserRequest) => {
    const scheduleAt = scheduleIn(await readFields(request))
    const { userId, params } = request
    const failed = shelf.find(userId, params.publicationId!)
    const { id, status, platform } = failed
    if (status !== 'FAILED') {
      throw new Refusal(400, 'SchedulePublicationNotRepublishableException')
    }
    const link = channelOf(failed, connections)
    // A lost channel may be back when the post is due.
    if (link?.isActive) checkLink(platform, link)
    checkLimits(limitsAt(userId, platform, scheduleAt))
    const again = { status: 'PENDING', failedAt: null, failedReason: null } as const
    const publication = shelf.change(id, { ...again, scheduleAt: scheduleAt ?? time() })
    if (!scheduleAt) publish(publication)
    return NO_CONTENT
  }

  return [
    userRoute('POST', 'socials/publications', create),
    userRoute('POST', 'socials/publications/:publicationId/republish', republish),
    userRoute('GET', 'socials/publications/limits', ({ userId, query }) =>
      json(limitsAt(userId, platformIn(query), query.get('scheduleAt'))),
    ),
  ]
}
