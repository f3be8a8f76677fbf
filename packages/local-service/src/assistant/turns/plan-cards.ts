import { isDeepStrictEqual } from 'node:util'

import { openPlanIn, setsIn } from '@kavrix/service-records'

import { type Brief, briefChosenIn } from '../../runs/brief.ts'
import { Refusal } from '../../server/answer.ts'
import { isFields } from '../../server/fields.ts'
import type {
  ConversationShelf,
  Message,
  MessagePart,
  StoredConversation,
} from '../conversation/conversation-shelf.ts'
import { planAsChosen, withOwnClips } from './chosen-plan.ts'

type BriefPart = Extract<MessagePart, { type: 'brief' }>

/** The run that followed a plan, with the message that holds it; of a plan that another one followed there is none. */
export function startAfter({ messages }: StoredConversation, proposal: Message) {
  for (const message of messages.filter(({ seq }) => seq > proposal.seq)) {
    const part = message.parts.find(({ type }) => type === 'run' || type === 'brief')
    if (part) return part.type === 'run' ? { runId: part.runId, message } : undefined
  }
  return undefined
}

/** What was told of other clips than those that are chosen now would be wrong. */
const isOfSameClips = (one: Brief, other: Brief): boolean =>
  isDeepStrictEqual([one.clips, one.results], [other.clips, other.results])

/** The plans that the cards of a conversation show, and what becomes of them there */
export function createPlanCards(shelf: ConversationShelf) {
  const find = (
    { messages }: StoredConversation,
    messageId: string,
  ): { message: Message; part: BriefPart } => {
    const message = messages.find((each) => each.messageId === messageId)
    if (!message) throw new Refusal(404, 'MessageNotFoundException')
    const part = message.parts.find((entry) => entry.type === 'brief')
    if (!part) throw new Refusal(409, 'MessageWithoutBriefException')
    return { message, part }
  }

  const keep = (
    conversation: StoredConversation,
    messageId: string,
    brief: Brief,
  ): StoredConversation => {
    const { message, part } = find(conversation, messageId)
    const summary = isOfSameClips(brief, part.brief) ? part.summary : ''
    const kept = { ...part, brief, summary }
    const parts = message.parts.map((entry) => (entry === part ? kept : entry))
    return shelf.change(conversation.conversationId, {
      messages: conversation.messages.map((each) =>
        each === message ? { ...message, parts } : each,
      ),
    })
  }

  /**
   * A message speaks of the open plan as its card was changed. Of an older one nobody speaks any more, and one
   * that isn't sound holds up no message.
   */
  const changedBy = (plan: unknown, conversation: StoredConversation): StoredConversation => {
    const open = openPlanIn(conversation.messages)
    const part = open?.parts.find((each) => each.type === 'brief')
    if (!part || !isFields(plan) || open!.messageId !== plan.messageId) return conversation
    try {
      const chosen = planAsChosen(part.brief, briefChosenIn(plan.brief))
      const own = withOwnClips(chosen, part.brief, setsIn(conversation.messages))
      return keep(conversation, plan.messageId, own)
    } catch (error) {
      if (error instanceof Refusal) return conversation
      throw error
    }
  }

  return { find, keep, changedBy }
}
