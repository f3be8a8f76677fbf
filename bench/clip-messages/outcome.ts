/*
 * Reads the parts of an answer as one outcome: its kind, its text and the clips there would be
 * after agreeing. A plan gives the old clips that stay and those it foresees, a card of projects
 * gives finished ones, and everything else leaves the clips as they are.
 */
import { keepsOldClips, withOldClips } from '@kavrix/service-records'

import type { MessagePart } from '../../packages/local-service/src/assistant/conversation/conversation-shelf.ts'
import { type Brief, clipsThat } from '../../packages/local-service/src/runs/brief.ts'
import { resultsForeseenIn } from '../../packages/local-service/src/runs/foresight/foreseen-results.ts'
import type { Chat } from './chat.ts'
import { type Clip, clipShowing } from './clip.ts'
import { finishedClips } from './finished-clips.ts'

/** What an answer is, and which clips there are once somebody agrees */
export type Outcome = {
  kind: 'question' | 'answer' | 'plan' | 'clips'
  text: string
  clips: Clip[]
}

function clipsPlanned(brief: Brief, chat: Chat): Clip[] {
  // An old clip whose changed form is put beside it stays there too, so it counts along with the
  // kept ones.
  const beside = (brief.clips ?? []).filter(({ isBeside }) => isBeside)
  const kept = [...clipsThat(brief, 'kept'), ...clipsThat({ clips: beside }, 'changed')]
  // Without foreseen results, as many clips as the plan makes stand in with no lines and no story.
  const results = resultsForeseenIn(brief)
  const made = results
    ? results.map(({ parts, aspect }) => clipShowing(parts, chat.film, aspect))
    : Array<Clip>(brief.outputs).fill(clipShowing([], chat.film, brief.format.aspect))
  return [...finishedClips(chat, [...new Set(kept)]), ...made]
}

export function outcomeOf(parts: MessagePart[], chat: Chat): Outcome {
  const text = parts.flatMap((part) => (part.type === 'text' ? part.text : [])).join(' ')
  const cards = parts.filter(({ type }) => type !== 'text')
  // Choices give way to any other card, so a plan with choices below it is still a plan.
  const card = cards.find(({ type }) => type !== 'choices') ?? cards[0]
  if (card?.type === 'brief') return { kind: 'plan', text, clips: clipsPlanned(card.brief, chat) }
  if (card?.type === 'projects') {
    return { kind: 'clips', text, clips: finishedClips(chat, card.clips ?? card.projectIds) }
  }
  const isQuestion = card?.type === 'choices' || text.trim().endsWith('?')
  return { kind: isQuestion ? 'question' : 'answer', text, clips: chat.there }
}

/** The plan as the box on its card makes it, which keeps the old clips or doesn't */
export const turnedOnCard = (parts: MessagePart[]): MessagePart[] =>
  parts.flatMap((part) => {
    // Undefined where there is nothing to turn, and then the part is dropped.
    const areKept = part.type === 'brief' ? keepsOldClips(part.brief) : undefined
    return part.type === 'brief' && areKept !== undefined
      ? { ...part, brief: withOldClips(part.brief, !areKept) }
      : []
  })

/** What somebody may choose who sees that their message was taken for something else */
export const buttonsIn = (parts: MessagePart[]): string[] =>
  parts.flatMap((part) =>
    part.type === 'choices' ? (part.options as { reply: string }[]).map(({ reply }) => reply) : [],
  )
