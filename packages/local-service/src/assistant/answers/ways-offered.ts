import { doOverlap, type Part } from '../../choosing/index.ts'
import { REPLIES } from '../replies.ts'
import type { Offer } from '../wish/offer.ts'
import { oldOnesOffer } from '../wish/open-plan/old-ones.ts'
import { newIn } from '../wish/open-plan/open-plan.ts'
import type { Wish } from '../wish/wish.ts'
import type { Draft } from './reply.ts'

/** Whether a plan tells each of its new clips */
export const isToldInFull = (wish: Wish): boolean =>
  wish.ways !== undefined && newIn(wish) === (wish.shows?.length ?? 0)

/** With what else a message may mean, where the answer has no other buttons */
export function withWays(draft: Draft, wish: Wish): Draft {
  const { card, question } = draft
  if (question || (card && card.type !== 'brief')) return draft
  // What a card lists takes a click there: only how old clips are treated is left to choose.
  if (card?.brief.clips) {
    const offer = oldOnesOffer(card.brief, wish)
    return offer ? { ...draft, ways: [offer] } : draft
  }
  if (!wish.ways || card?.brief.others) return draft
  const shown = card?.brief.results?.flatMap(({ parts }) => parts) ?? []
  const isShown = (brings?: Part): boolean =>
    brings !== undefined &&
    shown.some((part) => part.mediaId === brings.mediaId && doOverlap(part, brings))
  const offers = wish.ways.others.flatMap(({ label, brings }, at): Offer[] =>
    isShown(brings) ? [] : [{ label, reply: label, way: at + 1 }],
  )
  if (offers.length === 0) return draft
  // A plan needs no answer.
  return { ...draft, question: card ? undefined : REPLIES.buttons.ways.question, ways: offers }
}
