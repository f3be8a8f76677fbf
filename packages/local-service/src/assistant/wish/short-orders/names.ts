import { readingOf } from '../../../requests/index.ts'
import { filled, REPLIES } from '../../replies.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'

/** What a clip is called in an order that says little else */
export const NAME = String.raw`(?<name>[\p{L}\d'’-]+(?: [\p{L}\d'’-]+){0,5}?)`
export const BEFORE = '(?:(?:and|then|now|plus|also|ok(?:ay)?|so|please|pls) )?'

/** "It has to be in", "the one where they fall out" and "the moderator's line" say more than a name. */
const SAYING =
  /\b(?:i|you|he|she|it|we|they|him|them|that|this|these|those|there|who|which|where|when|if|not|never|back|is|are|was|were|be|been|has|have|had|do|does|did|can|could|will|would|should|must|may|let|leave|keep|put|bring|get|take|throw|kick|cut|fit|come|start|end|also|too|only|just|still)\b|['’]\p{L}* /iu

export const isName = (words: string): boolean => tellingIn(words).length > 0 && !SAYING.test(words)

/** So much likelier than all others, a clip is surely meant. */
const CLEARLY = 1.5

/** The clip that is about what some words say, whichever others say one of them */
export function placeAbout(words: string, { meant }: PresentPlan): number | undefined {
  const likenesses = meant?.(words) ?? []
  const [most = 0, next = 0] = likenesses.toSorted((one, other) => other - one)
  return most > CLEARLY * next ? likenesses.indexOf(most) : undefined
}

/** "How to putt" is told by one that may never say so. */
const ANSWERED = /^(?:how|why|what)\b/i

/** The places of the clips that a name means; none where it is no name, or nobody can tell */
export function placesCalled(name: string, clips: PresentPlan): number[] {
  if (!isName(name)) return []
  return ANSWERED.test(name) ? [placeAbout(name, clips) ?? []].flat() : placesNamed(name, clips)
}

const OF_CLIPS = new Set(['upright', 'wide', 'square', 'delete'])

/** Whether an order says more than its reading tells, which knows a clip in "the dad one out"; "captions out" names none. */
export function isMissed(order: string, { present }: PresentPlan, wants?: 'delete'): boolean {
  const { subjects, passages } = readingOf(order, present)
  // "One more about Santa in square" speaks of none that is there.
  if (passages.some(({ mark }) => mark === 'further')) return false
  const isKnown = passages.some(({ mark }) => mark === 'results')
  return (
    subjects.every((each) => OF_CLIPS.has(each)) &&
    !(isKnown && (!wants || subjects.includes(wants)))
  )
}

/** Clips called by their numbers, which nobody can misread */
export const numbered = (places: number[]): string =>
  places.map((at) => filled(REPLIES.which.name, { number: at + 1 })).join(' and ')
