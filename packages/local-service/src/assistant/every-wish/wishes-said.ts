import type { Aspect } from '@kavrix/service-records'

import {
  isLength,
  isOnlyAsking,
  lengthNamed,
  messageLineOf,
  namesWhole,
  ordersSaidIn,
  type Present,
  type Reading,
  readingOf,
  shapesSaidIn,
  topicPhraseOf,
} from '../../requests/index.ts'
import { ALL } from '../wish/clips-spoken-of/clips-meant.ts'
import { isJoining } from '../wish/clips-together/listed/joining-said.ts'
import { besideOrderWithin } from '../wish/sequence/order-within.ts'
import { isOfRest } from '../wish/sequence/tokens.ts'
import { changesPlan } from '../wish/wish.ts'

/** What one part of a message orders by itself */
export type SaidWish = {
  text: string
  /** All else that the message says */
  rest: string
  said: Reading
  /** It wants a clip that isn't there. */
  isOfNew: boolean
  /** It tells how all clips are to be, or some by their numbers. */
  isOfLook: boolean
  shapes: Aspect[]
  /** The clip in whose place it wants another one */
  replaced?: string
  /** No clip is to be longer. */
  mostMs?: number
}

/** Whoever says more than that tells a story. */
const MOST_PARTS = 10
/** "The upright ones stay" */
const STAYING = /\b(?:keep|stays?|leave|touch)\b/i
/** "I thought about the quarrel, too, but no" */
const TAKEN_BACK = /\bbut (?:no|nah|not)\W*$/i
/** Also "…, and the first one wide", "…, the dog stays as it is" */
const JOINTS = new RegExp(
  String.raw`(?<=(?<!\b(?:mrs?|ms|dr|st))[.!?;]\s+)(?=\S)|(?<=,\s)(?=(?:and|but|plus)\b|[^,.;:!?]*${STAYING.source})`,
  'i',
)
/** "And it has to end with the vet", but not "it would be lovely to have the vet" */
const POINTING = /\b(?:it|(?:that|this) one)\b(?!(?:['’]d| would| might| could) be\b)/i
/** "Nothing longer than 20 seconds", but "20 seconds at most" may be said of what was named last. */
const OF_ALL = new RegExp(String.raw`${ALL.source}|\b(?:nothing|none)\b`, 'i')
const NEW = new Set(['more', 'others', 'order'])

function wishIn(text: string, rest: string, present: Present): SaidWish[] {
  const said = readingOf(text, present)
  const { acts, passages } = said
  const has = (...marks: string[]): boolean => passages.some(({ mark }) => marks.includes(mark))
  const isOrder = changesPlan(acts) || acts.includes('tool') || namesWhole(text)
  if (!isOrder || isOnlyAsking(said) || has('kept')) return []
  if (STAYING.test(text) || TAKEN_BACK.test(text) || isOfRest(text)) return []
  // What a clip says keeps its order, and that is told.
  if (besideOrderWithin(text, false) === '') return []
  const shapes = shapesSaidIn(text).map(({ aspect }) => aspect)
  const isShaped = shapes.length > 0 || passages.some(isLength)
  const isNaming = has('wanted', 'results')
  const isOfAll = OF_ALL.test(text) || has('some') || (present.state === 'none' && has('most'))
  // "All of them upright, only the dog stays wide" is said of no clip without the other.
  const isOfLook = isShaped && !isNaming && isOfAll && !STAYING.test(rest)
  const isOfNew =
    has('wanted', 'further') &&
    (acts.some((act) => NEW.has(act)) || !(isShaped || POINTING.test(text)))
  if (!isOfNew && !isOfLook && !has('results')) return []
  const mostMs = has('most') ? lengthNamed(passages.filter(isLength))?.mostMs : undefined
  const named = passages.find(({ mark }) => mark === 'results')
  const replaced = acts.includes('others') ? named?.text : undefined
  return [{ text, rest, said, isOfNew, isOfLook, shapes, replaced, mostMs }]
}

const MORE = /\b(?:more|another|also|too|as well)\b/i

/** "Put the goat clip and the hail together": each of these is no order by itself. */
function isOfJoining(part: string, written: string): boolean {
  const sentence = written.split(/(?<=[.!?;])\s+/).find((each) => each.includes(part.trim()))
  return sentence !== undefined && isJoining(sentence) && !MORE.test(part)
}

/** The wishes of a message that holds several things, each in its own words */
export function wishesSaidIn(written: string, present: Present): SaidWish[] {
  const orders = ordersSaidIn(messageLineOf(written), present)
  const parts = orders.flatMap((order) => order.split(JOINTS)).filter((part) => /\p{L}/u.test(part))
  if (parts.length < 2 || parts.length > MOST_PARTS) return []
  return parts.flatMap((part, at) =>
    isOfJoining(part, written) ? [] : wishIn(part, parts.toSpliced(at, 1).join(' '), present),
  )
}

/** A wish in words that nobody takes for a correction of what was planned last */
export function saidAlone({ text, said, isOfNew, shapes }: SaidWish): string {
  const [topic, ...others] = said.passages.filter(({ mark }) => mark === 'wanted')
  const isPlain = isOfNew && topic && others.length + shapes.length === 0
  return isPlain ? `One more: ${topicPhraseOf(topic.text)}` : text
}
