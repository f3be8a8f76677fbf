import {
  askedOf,
  type MarkedPassage,
  namesKind,
  type Reading,
  topicPhraseOf,
} from '../../../requests/index.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { placesCalled } from '../named-clips/clips-about.ts'
import { isSame } from '../topics/named-topics.ts'
import { type Latest, wantsOthers, type Wish } from '../wish.ts'

/**
 * What finished clips were to show, and don't, as somebody says: "that's not about electric bikes". Who
 * wants others instead doesn't name again what they were about, or what the clips tell already.
 */
export function missedIn(
  { acts, subjects, passages }: Reading,
  { request, isDone }: Wish,
  plan: PresentPlan,
): Latest['missed'] {
  const named = passages.filter(({ mark }) => mark === 'wanted')
  const isOfKind = named.every(({ text }) => namesKind(text))
  if (!isDone || !wantsOthers({ acts }) || subjects.includes('back') || isOfKind) return undefined
  const { wanted } = askedOf(request)
  const isCounted = passages.some(({ mark }) => mark === 'count' || mark === 'further')
  const isMissed =
    !isCounted && named.every(({ text }) => wanted.some((topic) => isSame(text, topic)))
  const told = named.map(({ text }) => plan.tellingOf(text, acts.includes('more')))
  const isTold = told.every(({ length }) => length > 0)
  const [{ text }] = named as [MarkedPassage]
  return isMissed || isTold
    ? { topic: topicPhraseOf(text), places: isTold ? told[0]! : placesCalled(text, plan) }
    : undefined
}
