import { mediaAnswerOf } from '../media/media-record.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import type { AgentRuns } from '../runs/agent-runs.ts'
import { briefIn } from '../runs/brief.ts'
import type { Addresses } from '../server/addresses.ts'
import { json, NO_CONTENT, Refusal } from '../server/answer.ts'
import { textIn } from '../server/fields.ts'
import { readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { Storage } from '../storage/storage.ts'
import type {
  ConversationShelf,
  Message,
  MessagePart,
  StoredConversation,
} from './conversation-shelf.ts'
import { incomingMessageOf } from './incoming-message.ts'
import { REPLIES } from './replies.ts'
import type { Turns } from './turns.ts'

type Collaborators = {
  shelf: ConversationShelf
  turns: Turns
  runs: AgentRuns
  media: MediaShelf
  projects: ProjectShelf
  storage: Storage
}

type BriefPart = Extract<MessagePart, { type: 'brief' }>

export function createConversationRoutes(collaborators: Collaborators): UserRoute[] {
  const { shelf, turns, runs, media, projects, storage } = collaborators

  const conversationIn = ({ userId, params }: UserRequest): StoredConversation =>
    shelf.find(userId, params.conversationId!)

  const answerOf = (conversation: StoredConversation, addresses: Addresses) => {
    const { userId, collectionIds, ...shared } = conversation
    const parts = conversation.messages.flatMap((message) => message.parts)
    const mediaIds = new Set([
      ...parts.flatMap(mediaIdsIn),
      ...conversation.resources.map(({ mediaId }) => mediaId),
    ])
    const projectIds = new Set(
      parts.flatMap((part) => (part.type === 'projects' ? part.projectIds : [])),
    )
    return {
      ...shared,
      collections: collectionIds.map((collectionId) => ({ collectionId })),
      media: Object.fromEntries(
        media
          .allOf(userId)
          .filter(({ mediaId }) => mediaIds.has(mediaId))
          .map((entry) => [entry.mediaId, mediaAnswerOf(entry, storage, addresses)]),
      ),
      projects: Object.fromEntries(
        projects
          .allOf(userId)
          .filter(({ projectId }) => projectIds.has(projectId))
          .map((project) => [project.projectId, projects.answerOf(project, addresses)]),
      ),
    }
  }

  const briefPartIn = (request: UserRequest): { message: Message; part: BriefPart } => {
    const { messages } = conversationIn(request)
    const message = messages.find(({ messageId }) => messageId === request.params.messageId)
    if (!message) throw new Refusal(404, 'MessageNotFoundException')
    const part = message.parts.find((entry) => entry.type === 'brief')
    if (!part) throw new Refusal(409, 'MessageWithoutBriefException')
    return { message, part }
  }

  const sendMessage = async (request: UserRequest) => {
    const fields = await readFields(request)
    const message = incomingMessageOf(fields, request.userId, media)
    const conversation = conversationIn(request)
    if (!message.wantsReply) return json(turns.save(conversation, message))
    return turns.take(conversation, message).answer
  }

  const start = async (request: UserRequest) => {
    const { part } = briefPartIn(request)
    const { brief: edited } = await readFields(request)
    const conversation = conversationIn(request)
    if (conversation.activeRunId) throw new Refusal(409, 'ConversationBusy')
    const brief = edited === undefined ? part.brief : briefIn(edited)
    const { runId, status } = runs.start(conversation, brief)
    const message = shelf.say(conversation.conversationId, {
      role: 'ASSISTANT',
      parts: [
        { type: 'text', text: REPLIES.working },
        { type: 'run', runId },
      ],
    })
    return json({ runId, status, message })
  }

  const saveEditStyle = async (request: UserRequest) => {
    const { message, part } = briefPartIn(request)
    const family = textIn(await readFields(request), 'family')
    const styled = { ...part, brief: { ...part.brief, editStyle: { family } } }
    const parts = message.parts.map((entry) => (entry === part ? styled : entry))
    const { conversationId, messages } = conversationIn(request)
    shelf.change(conversationId, {
      messages: messages.map((entry) => (entry === message ? { ...message, parts } : entry)),
    })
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

function mediaIdsIn(part: MessagePart): string[] {
  if (part.type === 'media') return part.mediaIds
  return part.type === 'brief' ? part.brief.media : []
}
