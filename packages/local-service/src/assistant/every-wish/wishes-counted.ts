import type { ClipSet } from '@kavrix/service-records'

import type { Message } from '../conversation/conversation-shelf.ts'
import { latestTextIn } from '../conversation/latest-text.ts'
import { presentOf } from '../wish/clips-spoken-of/present.ts'
import { wishOf } from '../wish/conversation-wish.ts'
import type { Facts } from '../wish/facts.ts'
import { placesNamed } from '../wish/named-clips/named-clips.ts'
import { asLeft } from '../wish/order-wish.ts'
import type { Effect } from './effects.ts'
import { type SaidWish, wishesSaidIn } from './wishes-said.ts'

/** Whether some clip gets each shape that a wish names */
export const isShaped = ({ shapes }: SaidWish, { made }: Effect): boolean =>
  shapes.every((shape) => made.some(({ aspect }) => aspect === shape))

/** What an answer does to clips that are there */
const touchedBy = ({ made, titles, out, back }: Effect): ClipSet => [
  ...[...made, ...titles].flatMap(({ projectId }) => projectId ?? []),
  ...out,
  ...back,
]

/** "Wide, please" says one thing, and nobody has to look for others. */
const JOINED = /[,.;:!?+&\n]\W*\w+\W+\w|\b(?:and|but|plus|then)\b/i

/** The wishes of the latest message about which its answer may do nothing: the others are seen in that at a glance. */
export function wishesIn(messages: Message[], facts: Facts, effect: Effect): SaidWish[] {
  const text = latestTextIn(messages)
  if (!JOINED.test(text)) return []
  const before = asLeft(wishOf(messages.slice(0, -1), facts))
  const clips = before.goal ? presentOf(before, facts) : undefined
  const wishes = wishesSaidIn(text, clips?.present ?? { state: 'none' })
  const ids = before.results?.projectIds ?? []
  const touched = touchedBy(effect)
  const isTouched = (name: string): boolean =>
    clips !== undefined && placesNamed(name, clips).some((at) => touched.includes(ids[at]!))
  const news = effect.made.filter(({ isNew }) => isNew).length
  const hasNews = news >= wishes.filter(({ isOfNew }) => isOfNew).length
  const isCounted = (wish: SaidWish): boolean => {
    const { isOfNew, isOfLook, shapes, said } = wish
    if (isOfNew) return hasNews && isShaped(wish, effect)
    if (isOfLook)
      return (
        shapes.length > 0 &&
        isShaped(wish, effect) &&
        effect.made.every(({ aspect }) => shapes.includes(aspect))
      )
    return said.passages.some(({ mark, text }) => mark === 'results' && isTouched(text))
  }
  return wishes.filter((wish) => !isCounted(wish))
}
