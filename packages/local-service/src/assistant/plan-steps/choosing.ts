import { openPlanIn, setsIn } from '@kavrix/service-records'

import type { Message } from '../conversation/conversation-shelf.ts'
import { latestBriefIn } from '../conversation/conversation-videos.ts'
import { REPLIES } from '../replies.ts'
import { type FoundReply, partsOf } from '../turns/found-replies.ts'
import type { Offer } from '../wish/offer.ts'
import { wantsToChoose } from './choosing-said.ts'

/** Of a whole video, nothing is chosen. */
const hasClips = (messages: Message[]): boolean =>
  (setsIn(messages).at(-1) ?? []).length > 0 &&
  latestBriefIn(messages.flatMap(({ parts }) => parts))?.goal !== 'EDIT'

/** Whether somebody wants to choose by hand among the clips that there are */
export const isToChoose = (text: string, before: Message[]): boolean =>
  wantsToChoose(text) && hasClips(before)

const { choose } = REPLIES.steps.buttons
const CHOOSING: Offer = { label: choose, reply: choose, step: 'choose' }

/** An answer without a plan to click in leads to one, or whoever was misread could only write again. */
export function withChoosing(reply: FoundReply, messages: Message[]): FoundReply {
  const answer: Message = { ...messages.at(-1)!, role: 'ASSISTANT', parts: partsOf(reply) }
  const all = [...messages, answer]
  const { card, ways = [], isOfClips } = reply
  // Clips that were put together at once may be others than somebody meant, and so may all that are offered.
  if (!(isOfClips || card) || openPlanIn(all) || !hasClips(all)) return reply
  return card?.type === 'choices'
    ? { ...reply, card: { ...card, options: [...card.options, CHOOSING] } }
    : { ...reply, ways: [...ways, CHOOSING] }
}
