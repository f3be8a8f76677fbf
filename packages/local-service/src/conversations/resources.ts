import type { MediaShelf } from '../media/media-shelf.ts'
import { json, NO_CONTENT, Refusal } from '../server/answer.ts'
import { optionalTextIn, textIn } from '../server/fields.ts'
import { readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { ConversationShelf, Resource, StoredConversation } from './conversation-shelf.ts'

export const MAX_RESOURCES = 50
const RESOURCE_KINDS = ['VIDEO', 'IMAGE', 'GIF']

/** Those whose media has not been deleted since. */
export function keptResourcesOf(
  { userId, resources }: StoredConversation,
  media: MediaShelf,
): Resource[] {
  const owned = new Set(media.allOf(userId).map(({ mediaId }) => mediaId))
  return resources.filter(({ mediaId }) => owned.has(mediaId))
}

/** The material that a user lays beside a conversation. */
export function createResourceRoutes(
  shelf: ConversationShelf,
  media: MediaShelf,
  now: () => number,
): UserRoute[] {
  const conversationIn = ({ userId, params }: UserRequest): StoredConversation =>
    shelf.find(userId, params.conversationId!)

  const resourceIn = (request: UserRequest): Resource => {
    const { resources } = conversationIn(request)
    const resource = resources.find(({ mediaId }) => mediaId === request.params.mediaId)
    if (!resource) throw new Refusal(404, 'ResourceNotFound')
    return resource
  }

  /** Puts the resource in the place of the one with the same media, or behind the others. */
  const keep = ({ conversationId, resources }: StoredConversation, resource: Resource) => {
    const isKnown = resources.some(({ mediaId }) => mediaId === resource.mediaId)
    const changed = isKnown
      ? resources.map((entry) => (entry.mediaId === resource.mediaId ? resource : entry))
      : [...resources, resource]
    if (changed.length > MAX_RESOURCES) throw new Refusal(409, 'TooManyResources')
    shelf.change(conversationId, { resources: changed })
    return json(resource)
  }

  const path = 'assistant/conversations/:conversationId/resources'
  return [
    userRoute('GET', path, (request) =>
      json({ resources: keptResourcesOf(conversationIn(request), media) }),
    ),
    userRoute('POST', path, async (request) => {
      const fields = await readFields(request)
      const mediaId = textIn(fields, 'mediaId')
      const added = media.allOf(request.userId).find((entry) => entry.mediaId === mediaId)
      if (!added || !RESOURCE_KINDS.includes(added.contentKind)) {
        throw new Refusal(400, 'InvalidResource')
      }
      const note = optionalTextIn(fields, 'note') ?? null
      const addedAt = new Date(now()).toISOString()
      return keep(conversationIn(request), { mediaId, note, addedAt })
    }),
    userRoute('PATCH', `${path}/:mediaId`, async (request) => {
      const note = optionalTextIn(await readFields(request), 'note') ?? null
      return keep(conversationIn(request), { ...resourceIn(request), note })
    }),
    userRoute('DELETE', `${path}/:mediaId`, (request) => {
      const removed = resourceIn(request)
      const { conversationId, resources } = conversationIn(request)
      shelf.change(conversationId, { resources: resources.filter((entry) => entry !== removed) })
      return NO_CONTENT
    }),
  ]
}
