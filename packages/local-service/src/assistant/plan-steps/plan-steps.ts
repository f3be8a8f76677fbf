import { openPlanIn, setsIn } from '@kavrix/service-records'

import type { PricedPlans } from '../answers/plans-told/priced-plans.ts'
import { writtenOut } from '../answers/written-out.ts'
import type { Message, StoredConversation } from '../conversation/conversation-shelf.ts'
import { latestTextIn } from '../conversation/latest-text.ts'
import { REPLIES } from '../replies.ts'
import { type FoundReply, partsOf, type ReplyFinder } from '../turns/found-replies.ts'
import type { Offer } from '../wish/offer.ts'
import { withChoosing } from './choosing.ts'
import { planIn, type PlanLine, planLineOf, type Way } from './plan-line.ts'
import { namesPlan } from './steps-said.ts'

const { steps } = REPLIES

const offerOf = (step: Way): Offer => {
  const text = steps.buttons[step]
  return { label: text, reply: text, step }
}

/**
 * "Undo" may be said of clips that came or went, or of a plan beside finished ones, but "back to the plan before" of
 * neither.
 */
function isOfNothing(messages: Message[]): boolean {
  const { length: changes } = setsIn(messages).slice(1)
  const isBesideOthers = setsIn(messages).length > 0 && openPlanIn(messages) !== undefined
  return namesPlan(latestTextIn(messages)) || (changes === 0 && !isBesideOthers)
}

/**
 * Reads a conversation without what somebody has taken back, and lets them go from each plan to those beside it, and to an
 * empty one from an answer that shows none.
 */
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
    const { messages, shown, isLost } = planLineOf(conversation.messages)
    if (isLost && isOfNothing(messages))
      return withChoosing({ text: steps.none, isOfClips: true }, conversation.messages)
    const reply = shown
      ? shownAgain(conversation, shown)
      : await findReply({ ...conversation, messages }, language)
    if (reply.card?.type !== 'brief') return withChoosing(reply, conversation.messages)
    const [latest] = conversation.messages.slice(-1)
    const answer: Message = { ...latest!, role: 'ASSISTANT', parts: partsOf(reply) }
    const { ways } = planLineOf([...conversation.messages, answer])
    return ways.length > 0
      ? { ...reply, ways: [...(reply.ways ?? []), ...ways.map(offerOf)] }
      : reply
  }
}
