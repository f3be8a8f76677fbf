import { REPLIES } from '../replies.ts'
import type { Offer } from '../wish/offer.ts'
import { newIn } from '../wish/open-plan/open-plan.ts'
import type { Wish } from '../wish/wish.ts'
import type { Draft } from './reply.ts'

/** Whether a plan tells each of its new clips */
export const isToldInFull = (wish: Wish): boolean =>
  wish.ways !== undefined && newIn(wish) === (wish.shows?.length ?? 0)

/** With what else a message may mean, where the answer has no other buttons */
export function withWays(draft: Draft, wish: Wish): Draft {
  const { card, question } = draft
  const { others = [] } = wish.ways ?? {}
  // What a plan's card lists takes a click there.
  if (question || card || others.length === 0) return draft
  const offers = others.map(({ label, outcome }): Offer => {
    return { label, reply: label, way: outcome }
  })
  return { ...draft, question: REPLIES.buttons.ways.question, ways: offers }
}
