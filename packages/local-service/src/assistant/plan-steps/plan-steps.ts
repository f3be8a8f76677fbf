import type { PricedPlans } from '../answers/plans-told/priced-plans.ts'
import { writtenOut } from '../answers/written-out.ts'
import type { Message, StoredConversation } from '../conversation/conversation-shelf.ts'
import { REPLIES } from '../replies.ts'
import { type FoundReply, partsOf, type ReplyFinder } from '../turns/found-replies.ts'
import type { Offer } from '../wish/offer.ts'
import { planIn, type PlanLine, planLineOf, type Way } from './plan-line.ts'

const { steps } = REPLIES

const offerOf = (step: Way): Offer => {
  const text = steps.buttons[step]
  return { label: text, reply: text, step }
}

/** Reads a conversation without what somebody has taken back, and lets them go from each plan to those beside it. */
export function withPlansBefore(
  findReply: ReplyFinder,
  { propose }: Pick<PricedPlans, 'propose'>,
): ReplyFinder {
  /** A plan as its card showed it last */
  const shownAgain = (
    { userId, messages }: StoredConversation,
    { message, way }: NonNullable<PlanLine['shown']>,
  ): FoundReply => {
    const { brief, summary } = planIn(message)!
    const { card, ...words } = propose(userId, brief, summary, { told: [steps[way]] })
    return { text: writtenOut(words, [], messages), card }
  }

  return async (conversation, language) => {
    const { messages, shown } = planLineOf(conversation.messages)
    const reply = shown
      ? shownAgain(conversation, shown)
      : await findReply({ ...conversation, messages }, language)
    if (reply.card?.type !== 'brief') return reply
    const [latest] = conversation.messages.slice(-1)
    const answer: Message = { ...latest!, role: 'ASSISTANT', parts: partsOf(reply) }
    const { ways } = planLineOf([...conversation.messages, answer])
    return ways.length > 0
      ? { ...reply, ways: [...(reply.ways ?? []), ...ways.map(offerOf)] }
      : reply
  }
}
