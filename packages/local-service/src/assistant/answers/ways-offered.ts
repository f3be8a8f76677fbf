import type { Subject } from '@kavrix/request-reader'

import { REPLIES } from '../replies.ts'
import type { Offer } from '../wish/offer.ts'
import { newIn } from '../wish/open-plan/open-plan.ts'
import { changesPlan, type Latest, type Wish } from '../wish/wish.ts'
import type { Draft } from './reply.ts'

/** Whether a plan tells each of its new clips */
export const isToldInFull = (wish: Wish): boolean =>
  wish.ways !== undefined && newIn(wish) === (wish.shows?.length ?? 0)

/** What is done by hand to finished clips, and on the card of a plan as well */
const ON_CARDS = new Set<Subject>(['cut', 'delete', 'join', 'sequence', 'split', 'title'])
const CONTENT = new Set<Subject>(['thanks', 'praise', 'stop', 'wrong'])

/** Whether somebody may have wanted other clips, whatever their message was read as: thanks and prices are none. */
export function mayWantClips({ acts, said: { subjects } }: Latest): boolean {
  if (acts.length === 0 || changesPlan(acts)) return true
  if (acts.includes('tool')) return subjects.some((subject) => ON_CARDS.has(subject))
  return acts.includes('chat') && !subjects.some((subject) => CONTENT.has(subject))
}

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
