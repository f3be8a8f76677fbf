import { type ClipSet, openPlanIn } from '@kavrix/service-records'

import { lengthOf } from '../../choosing/index.ts'
import type { Message } from '../conversation/conversation-shelf.ts'
import { latestTextIn } from '../conversation/latest-text.ts'
import { presentOf } from '../wish/clips-spoken-of/present.ts'
import { thereIn } from '../wish/clips-wanted/there/stories-known.ts'
import { wishOf } from '../wish/conversation-wish.ts'
import type { Facts } from '../wish/facts.ts'
import { placesNamed } from '../wish/named-clips/named-clips.ts'
import { asLeft, presentIn } from '../wish/order-wish.ts'
import { type Effect, isToldIn, type MadeClip } from './effects.ts'
import { type SaidWish, wishesSaidIn } from './wishes-said.ts'

/** Whether some clip gets each shape that a wish names */
const isShaped = ({ shapes }: SaidWish, { made }: Effect): boolean =>
  shapes.every((shape) => made.some(({ aspect }) => aspect === shape))

/** What an answer does to clips that are there */
const touchedBy = ({ made, titles, out, back }: Effect): ClipSet => [
  ...[...made, ...titles].flatMap(({ projectId }) => projectId ?? []),
  ...out,
  ...back,
]

/** "Wide, please" says one thing, and nobody has to look for others. */
const JOINED = /[,.;:!?+&\n]\W*\w+\W+\w|\b(?:and|but|plus|then)\b/i

/** So much do pauses take that a clip keeps at its end. */
const END_MS = 500

/** Whether all clips look as a wish tells of them */
function isOfSuchLook({ shapes, mostMs }: SaidWish, { made }: Effect): boolean {
  const isShort = ({ parts }: MadeClip): boolean =>
    mostMs !== undefined && parts.reduce((sum, part) => sum + lengthOf(part), 0) <= mostMs + END_MS
  return made.every((clip) => (shapes.length > 0 ? shapes.includes(clip.aspect) : isShort(clip)))
}

/** Each of two wishes may hide the other one, but what is said of all clips can be seen. */
export const isSurelyLost = (wish: SaidWish, effect: Effect): boolean =>
  wish.isOfLook &&
  (wish.mostMs === undefined ? !isShaped(wish, effect) : !isOfSuchLook(wish, effect))

/** How many clips an answer brings that tell what nothing told before */
function newsIn({ made }: Effect, messages: Message[], hasClips: boolean): number {
  const open = openPlanIn(messages)?.parts.find((part) => part.type === 'brief')
  const before = open?.brief.results ?? []
  const isNews = (clip: MadeClip): boolean =>
    clip.isNew && !(hasClips && clip.isJoined) && !isToldIn(clip, before, true)
  return made.filter(isNews).length
}

/** The wishes of the latest message about which its answer may do nothing: the others are seen in that at a glance. */
export function wishesIn(messages: Message[], facts: Facts, effect: Effect): SaidWish[] {
  const text = latestTextIn(messages)
  if (!JOINED.test(text)) return []
  const before = asLeft(wishOf(messages.slice(0, -1), facts))
  const wishes = wishesSaidIn(text, presentIn(before, facts))
  const there = thereIn(before)
  const ids = there?.results?.projectIds ?? []
  const named = there && presentOf(there, facts)
  const touched = touchedBy(effect)
  const isTouched = (name: string): boolean =>
    named !== undefined && placesNamed(name, named).some((at) => touched.includes(ids[at]!))
  const news = newsIn(effect, messages, ids.length > 0)
  const hasNews = news >= wishes.filter(({ isOfNew }) => isOfNew).length
  const isTitled = effect.titles.length > 0 || effect.made.some(({ title }) => title)
  const isCounted = (wish: SaidWish): boolean => {
    if (wish.replaced && !isTouched(wish.replaced)) return false
    if (wish.isOfNew) return hasNews && isShaped(wish, effect)
    if (wish.isOfLook) return isShaped(wish, effect) && isOfSuchLook(wish, effect)
    // Whatever else becomes of a clip gives it no title.
    if (wish.said.subjects.includes('title')) return isTitled
    return wish.said.passages.some(({ mark, text: name }) => mark === 'results' && isTouched(name))
  }
  return wishes.filter((wish) => !isCounted(wish))
}
