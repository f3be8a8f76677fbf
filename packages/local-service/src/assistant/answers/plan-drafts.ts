import { openPlanIn } from '@kavrix/service-records'

import { descriptionsIn, isLength } from '../../requests/index.ts'
import type { Brief } from '../../runs/brief.ts'
import type { Foreseen } from '../../runs/foresight/fitted-plan.ts'
import type { Message } from '../conversation/conversation-shelf.ts'
import { REPLIES } from '../replies.ts'
import { countIn, wantedIn } from './limits.ts'
import type { Proposals } from './plans-told/proposals.ts'
import type { Draft, Turn } from './reply.ts'
import { isToldInFull } from './ways-offered.ts'

/** The card that nobody has started yet: whoever agrees gets what it has told. */
const openCardIn = (messages: Message[]) =>
  openPlanIn(messages)?.parts.find((part) => part.type === 'brief')

/** The open plan as its card shows it, for a message that only calls its clips something */
export function openPlanOf(messages: Message[]): Draft | undefined {
  const card = openCardIn(messages)
  return card && { opening: REPLIES.amended, told: [], card }
}

const lastCardIn = (messages: Message[]) =>
  messages.flatMap(({ parts }) => parts).findLast((part) => part.type === 'brief')

/** Nothing answers a plan: why, with what somebody may have meant instead */
const unmade = ({ text, card }: NonNullable<Foreseen['nothing']>, told: string[]): Draft =>
  card ? { told, question: text, card } : { told: [text, ...told] }

/** What has to be looked up of a plan, by what its message names */
function namedIn(wish: Turn['wish']) {
  const { latest } = wish
  const { passages = [] } = latest?.said ?? {}
  const names = (wanted: string): boolean => passages.some(({ mark }) => mark === wanted)
  return {
    topic: names('wanted'),
    place: names('from'),
    length: passages.some(isLength),
    // Whoever is shown all stories that they mean misses none of them.
    wanted: latest && !isToldInFull(wish) ? wantedIn(latest) : undefined,
    count: latest && countIn(latest),
    descriptions: latest ? descriptionsIn(latest.said) : [],
  }
}

/** The plan that a wish leads to, as far as its videos hold it. */
export function newPlanFor(
  { conversation, wish, remarks, foreseen }: Turn,
  wanted: Brief,
  proposals: Proposals,
): Draft {
  const { nothing, remarks: foretold = [], brief = wanted } = foreseen ?? {}
  const isKnown = (remark: string): boolean =>
    conversation.messages.some(({ parts }) =>
      parts.some((part) => part.type === 'text' && part.text.includes(remark)),
    )
  const seen = foretold.filter((remark) => !isKnown(remark))
  if (nothing) return unmade(nothing, [...seen, ...remarks])
  const draft = proposals.planned(conversation, brief, wish, remarks)
  const { family = 'auto' } = wish
  const isPlain = brief.level !== 'advanced' && family !== 'auto'
  const lack = isPlain ? [REPLIES.fastLook.replace('{look}', family)] : []
  const told = [...seen, ...draft.told, ...lack]
  return { ...draft, told, planned: { brief: wanted, named: namedIn(wish) } }
}

/** The plan that somebody has agreed to, or wants again, just as its card has told it */
export function planAgreedTo(
  { conversation, wish, foreseen }: Turn,
  brief: Brief,
  proposals: Proposals,
): Draft {
  const { userId, messages } = conversation
  const card = wish.stopped ? lastCardIn(messages) : openCardIn(messages)
  const { brief: proposed = brief, summary } = card ?? {}
  if (foreseen?.nothing) return unmade(foreseen.nothing, foreseen.remarks)
  const shown = foreseen?.brief ?? proposed
  const plan = (!foreseen && summary) || proposals.toldOf(userId, shown, wish).plan
  const again = wish.stopped === 'failed' ? `${REPLIES.failed} ${REPLIES.again}` : REPLIES.again
  const agreed = wish.latest?.said.isAgain ? again : REPLIES.agreed
  const told = [agreed, ...(foreseen?.remarks ?? [])]
  const isUntold = !proposed.isForeseen && proposed.goal !== 'EDIT'
  return {
    ...proposals.propose(userId, shown, plan, { told }),
    planned: isUntold ? { brief: proposed, named: { topic: true, place: true } } : undefined,
  }
}

/** The open plan with the old ones of clips kept beside it: each of its clips shows what it was to show. */
export function planBesideOld(
  { conversation, wish, remarks }: Turn,
  proposals: Proposals,
): Draft | undefined {
  const open = wish.latest?.isOfOldOnes && openCardIn(conversation.messages)
  if (!open) return undefined
  const brief = { ...open.brief, clips: wish.clips }
  const { plan } = proposals.toldOf(conversation.userId, brief, wish)
  const words = { opening: REPLIES.amended, told: remarks }
  return proposals.propose(conversation.userId, brief, plan, words)
}
