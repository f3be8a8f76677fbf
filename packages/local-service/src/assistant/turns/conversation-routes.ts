import { isEditStyleChoice, setsIn } from '@kavrix/service-records'

import { mediaAnswerOf } from '../../media/media-record.ts'
import type { MediaShelf } from '../../media/media-shelf.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import type { AgentRuns } from '../../runs/agent-runs.ts'
import { briefIn } from '../../runs/brief.ts'
import type { Addresses } from '../../server/addresses.ts'
import { json, NO_CONTENT, Refusal } from '../../server/answer.ts'
import { readFields } from '../../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../../server/user-route.ts'
import type { Storage } from '../../storage/storage.ts'
import type {
  ConversationShelf,
  MessagePart,
  StoredConversation,
} from '../conversation/conversation-shelf.ts'
import { incomingMessageOf } from '../conversation/incoming-message.ts'
import { keptResourcesOf } from '../conversation/resources.ts'
import { REPLIES } from '../replies.ts'
import { planAsChosen, withOwnClips } from './chosen-plan.ts'
import { createPlanCards, startAfter } from './plan-cards.ts'
import type { Turns } from './turns.ts'

type Collaborators = {
  shelf: ConversationShelf
  turns: Turns
  runs: AgentRuns
  media: MediaShelf
  projects: ProjectShelf
  storage: Storage
}

export function createConversationRoutes(collaborators: Collaborators): UserRoute[] {
  const { shelf, turns, runs, media, projects, storage } = collaborators
  const planCards = createPlanCards(shelf)

  const conversationIn = ({ userId, params }: UserRequest): StoredConversation =>
    shelf.find(userId, params.conversationId!)

  const answerOf = (conversation: StoredConversation, addresses: Addresses) => {
    const { userId, collectionIds, ...shared } = conversation
    const resources = keptResourcesOf(conversation, media)
    const parts = conversation.messages.flatMap((message) => message.parts)
    const mediaIds = new Set([
      ...parts.flatMap(mediaIdsIn),
      ...resources.map(({ mediaId }) => mediaId),
    ])
    const projectIds = new Set(parts.flatMap(projectIdsIn))
    const own = projects.allOf(userId)
    const left = new Set(own.map(({ projectId }) => projectId))
    // Clips of several films lie in several collections, and each counts only its own. A whole video is none of them.
    const clips = setsIn(conversation.messages).at(-1) ?? []
    const counted = clips.filter((projectId) => left.has(projectId))
    const numberOf = (projectId: string) =>
      counted.includes(projectId) && { number: counted.indexOf(projectId) + 1 }
    return {
      ...shared,
      resources,
      collections: collectionIds.map((collectionId) => ({ collectionId })),
      media: Object.fromEntries(
        media
          .allOf(userId)
          .filter(({ mediaId }) => mediaIds.has(mediaId))
          .map((entry) => [entry.mediaId, mediaAnswerOf(entry, storage, addresses)]),
      ),
      projects: Object.fromEntries(
        own
          .filter(({ projectId }) => projectIds.has(projectId))
          .map((project) => [
            project.projectId,
            { ...projects.answerOf(project, addresses), ...numberOf(project.projectId) },
          ]),
      ),
    }
  }

  const sendMessage = async (request: UserRequest) => {
    const fields = await readFields(request)
    const message = incomingMessageOf(fields, request.userId, media)
    const conversation = conversationIn(request)
    // Files are taken during a run too; only the answer to them is left out.
    const isUnanswered =
      conversation.activeRunId && message.parts.every(({ type }) => type === 'media')
    if (!message.wantsReply || isUnanswered) return json(turns.save(conversation, message))
    return turns.take(conversation, message).answer
  }

  const start = async (request: UserRequest) => {
    const { brief: edited } = await readFields(request)
    const conversation = conversationIn(request)
    const { message: proposal, part } = planCards.find(conversation, request.params.messageId!)
    const earlier = startAfter(conversation, proposal)
    if (earlier)
      return json({ ...earlier, status: runs.find(request.userId, earlier.runId).status })
    if (conversation.activeRunId) throw new Refusal(409, 'ConversationBusy')
    const chosen = edited === undefined ? part.brief : planAsChosen(part.brief, briefIn(edited))
    const brief = withOwnClips(chosen, part.brief, setsIn(conversation.messages))
    const { runId, status, overridableChecks } = runs.start(conversation, brief)
    const text =
      status !== 'REFUSED' ? REPLIES.working : overridableChecks.length > 0 && REPLIES.tooShort
    planCards.keep(conversation, proposal.messageId, brief)
    const message = shelf.say(conversation.conversationId, {
      role: 'ASSISTANT',
      parts: [...(text ? [{ type: 'text' as const, text }] : []), { type: 'run', runId }],
    })
    return json({ runId, status, message })
  }

  const saveEditStyle = async (request: UserRequest) => {
    const { family } = await readFields(request)
    if (!isEditStyleChoice(family))
      throw new Refusal(400, 'InvalidRequestException', { field: 'family' })
    const conversation = conversationIn(request)
    const { message, part } = planCards.find(conversation, request.params.messageId!)
    planCards.keep(conversation, message.messageId, { ...part.brief, editStyle: { family } })
    return NO_CONTENT
  }

  const path = 'assistant/conversations/:conversationId'
  return [
    userRoute('POST', 'assistant/conversations', ({ userId, addresses }) =>
      json(answerOf(shelf.add(userId), addresses), 201),
    ),
    userRoute('GET', path, (request) => json(answerOf(conversationIn(request), request.addresses))),
    userRoute('POST', `${path}/messages`, sendMessage),
    userRoute('POST', `${path}/messages/:messageId/start`, start),
    userRoute('PUT', `${path}/messages/:messageId/edit-style`, saveEditStyle),
  ]
}

function projectIdsIn(part: MessagePart): string[] {
  if (part.type === 'projects') return part.projectIds
  return part.type === 'brief' && part.brief.baseProject ? [part.brief.baseProject.projectId] : []
}

function mediaIdsIn(part: MessagePart): string[] {
  if (part.type === 'media') return part.mediaIds
  return part.type === 'brief' ? part.brief.media : []
}
