import { lengthToldIn, type Reading, readingOf } from '../../../../requests/index.ts'
import type { ToldStory } from '../../../../runs/brief.ts'
import { presentOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import type { Wish } from '../../wish.ts'
import { toldMsOf } from '../there/planned.ts'
import { placesNamedBy } from './named-sentences.ts'
import { placesKeeping, spokenIn, toldShowing } from './sentences-wanted.ts'

/** "The goat film" is the clip itself, and nothing that is said in it. */
const WHOLE = /\b(?:ones?|clips?|films?|videos?|story|stories)$/i

/** What a message wants to hear, or to keep: "keep the bit with the vicar" */
const namedBy = ({ passages }: Reading): string[] =>
  passages.flatMap(({ mark, text }) =>
    (mark === 'wanted' || mark === 'kept') && !WHOLE.test(text) ? text : [],
  )

/** Of sentences that somebody has chosen, any may have been named since the plan is open. */
function namedSince({ isExact }: ToldStory, plan: Wish, facts: Facts): string[] {
  const { present } = presentOf(plan, facts)
  const texts = isExact ? (plan.talk?.texts ?? []) : []
  return texts.flatMap((text) => namedBy(readingOf(text, present)))
}

/** A story that a plan has told, to be told in another length: no shorter clip loses what somebody has named of it. */
export function toldInLength(
  told: ToldStory,
  { read, lasting }: { read: Reading; lasting?: string },
  plan: Wish,
  facts: Facts,
): ToldStory {
  const whole = { ...told, parts: undefined, isExact: undefined }
  const length = lasting ? lengthToldIn(lasting) : undefined
  const spoken = length ? spokenIn(told, facts) : []
  const placesOf = (words: string[]): number[] =>
    placesNamedBy(words, spoken).filter((at) => !spoken[at]!.isBeyond)
  const named = placesOf([...namedSince(told, plan, facts), ...namedBy(read)])
  const isThere = named.every((at) => spoken[at]!.isShown)
  if (!length || named.length === 0 || (isThere && toldMsOf(told) <= length.mostMs)) return whole
  const shown = [...spoken.keys()].filter((at) => spoken[at]!.isShown || named.includes(at))
  // What somebody has cut out of it comes back for no length.
  const sentences = spoken.map((each, at) => ({ ...each, isThere: shown.includes(at) }))
  const places = placesKeeping(sentences, shown, { named, title: told.title }, length)
  return toldShowing(told, sentences, places)
}
