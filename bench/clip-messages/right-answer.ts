/*
 * Puts the right answer into a chat in place of the assistant's, either just as a card or carried
 * out to finished clips. Carrying out writes the answer first, then reads the card back from the
 * conversation to start its run.
 */
import { setTimeout as sleep } from 'node:timers/promises'

import type { MessagePart } from '../../packages/local-service/src/assistant/conversation/conversation-shelf.ts'
import { type Brief, clipsThat } from '../../packages/local-service/src/runs/brief.ts'
import { type Chat, conversationOf, pretendAnswer } from './chat.ts'
import { finishedClips } from './finished-clips.ts'
import type { Wanted } from './notation.ts'
import { rightPlan } from './right-plan.ts'

type Message = { text: string; wanted: Wanted[] }

/** Where nothing is to be made, the clips that are left are shown at once. */
function cardFor(brief: Brief, { areas, userId }: Chat): MessagePart {
  if (brief.outputs === 0) {
    const clips = clipsThat(brief, 'kept')
    return { type: 'projects', projectIds: clips, collectionId: null, clips }
  }
  const estimate = areas.estimator.estimate(userId, brief).basic
  return { type: 'brief', brief, estimate, savedStyle: null, summary: '' }
}

/** As if a message had led to these clips */
export function answerWith(chat: Chat, text: string, wanted: Wanted): void {
  // For "same" and "ask" there is no card, only the text.
  const card = Array.isArray(wanted) ? cardFor(rightPlan(wanted, text, chat), chat) : undefined
  pretendAnswer(chat, text, card)
}

/** What a message wants is there from then on. */
export async function carryOut(chat: Chat, { text, wanted }: Message): Promise<void> {
  const { areas, conversationId } = chat
  answerWith(chat, text, wanted[0]!)
  // The card comes last in the message; without one this is the text, and no run is started.
  const card = conversationOf(chat).messages.at(-1)!.parts.at(-1)!
  if (card.type === 'brief') {
    const { runId } = areas.runs.start(conversationOf(chat), card.brief)
    areas.conversations.say(conversationId, { role: 'ASSISTANT', parts: [{ type: 'run', runId }] })
    // Looked up anew each time, until the run is no longer the active one.
    while (conversationOf(chat).activeRunId) await sleep(5)
  }
  const parts = conversationOf(chat).messages.flatMap((each) => each.parts)
  // The latest card of projects counts, even an older one where this message brought none.
  const shown = parts.findLast((part) => part.type === 'projects')!
  chat.there = finishedClips(chat, shown.clips ?? shown.projectIds)
}
