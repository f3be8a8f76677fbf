import type { Stretch } from '../../choosing/index.ts'
import { respelt } from '../../english/respelt.ts'
import { ORDINALS, partListsIn, spansIn } from '../../requests/index.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { presentOf } from './present.ts'

/** Players tell whole seconds, and a clip may begin a breath before. */
const NEAR_MS = 1_500
const isNear = (one: number, other: number): boolean => Math.abs(one - other) <= NEAR_MS

const CLIP = 'one|clip|short|reel|video|part|bit|piece'
/** "The one that starts at", before a time */
const BEFORE = new RegExp(
  String.raw`(?:\b(?:the|that|my) )?(?:\b(?<clip>${CLIP}) )?(?:(?:that|which) )?(?:(?:start|begin)\p{L}* )?(?<at>\b(?:from|at) )?$`,
  'iu',
)
const BEHIND = new RegExp(String.raw`^ (?:${CLIP})\b`, 'i')
/**
 * "One more clip from 1:04" is none of those that are there, "the first one at 1:04" is known already, and
 * "until 1:04" is only an end.
 */
const OTHER = new RegExp(
  String.raw`\b(?:an?|another|more|new|further|\d+|one|two|three|${ORDINALS.join('|')}|last|middle|until|till?|to|up to|by|for|after|before) $`,
  'i',
)
/** "Replace 20:10-20:50 with 22:00-22:30" */
const EXCHANGING = /\b(?:replace|swap|exchange|instead)\b/i
const FILLING = /\b(?:and|also|plus|too|now|again|then|from|at|please|pls|thanks)\b/gi

type Parts = (Stretch | undefined)[]
type TimedSpan = ReturnType<typeof spansIn>[number]
type Told = Pick<TimedSpan, 'from' | 'to' | 'isPoint'>
type Words = { start: number; end: number; text: string }

/** The one clip that shows just this part, or begins at this point; one that only holds it has to be called a clip. */
export function placeShowing({ from, to, isPoint }: Told, parts: Parts, isClip = false) {
  const placesOf = (isMeant: (part: Stretch) => boolean): number[] =>
    parts.flatMap((part, at) => (part && isMeant(part) ? at : []))
  const shown = placesOf(
    ({ startMs, endMs }) => isNear(startMs, from.ms) && (isPoint || isNear(endMs, to.ms)),
  )
  const isWithin = ({ startMs, endMs }: Stretch) => startMs < from.ms && endMs > from.ms
  const [place, other] = shown.length > 0 || !isPoint || !isClip ? shown : placesOf(isWithin)
  return other === undefined ? place : undefined
}

/** "The clip at 12:00", with what it is called instead */
function nameOf(text: string, span: TimedSpan, parts: Parts): Words | undefined {
  const { 0: opening, groups = {} } = BEFORE.exec(text.slice(0, span.start))!
  const [closing = ''] = BEHIND.exec(text.slice(span.end)) ?? []
  const isClip = (groups.clip ?? closing) !== ''
  const ordinal = ORDINALS[placeShowing(span, parts, isClip) ?? NaN]
  const start = span.start - opening.length
  const isEdge = span.isPoint && groups.at !== undefined && !isClip
  if (!ordinal || isEdge || OTHER.test(text.slice(0, start))) return undefined
  return { start, end: span.end + closing.length, text: `the ${ordinal} one` }
}

/** "12:00 to 12:45 in square" is "the first one in square", where that shows it. */
function withPartsNumbered(text: string, parts: Parts, isAnswer: boolean): string {
  const spans = spansIn(text)
  const isOnlyTimes = !/\p{L}/u.test(respelt(text, spans).replaceAll(FILLING, ''))
  // Only times are parts of the film, unless they answer which clips are meant.
  if (isOnlyTimes && !isAnswer) return text
  const names = new Map(spans.map((span) => [span, nameOf(text, span, parts)]))
  // "12:00-12:45 and 30:00-30:40" wants both alike, and only one is there.
  const isOfNew = (span: TimedSpan): boolean =>
    !EXCHANGING.test(text) &&
    partListsIn(text).some(({ start, end }) => {
      const listed = spans.filter((each) => each.start < end && each.end > start)
      return listed.includes(span) && listed.some((each) => !names.get(each))
    })
  const known = spans.flatMap((span) => (isOfNew(span) ? [] : (names.get(span) ?? [])))
  return respelt(text, known, (name) => name.text)
}

/** Clips that a message calls by their times are called by their places from here on. */
export function withClipsNumbered(
  text: string,
  wish: Wish,
  facts: Facts,
  isAnswer = false,
): string {
  const there = wish.clips && !wish.isDone ? (wish.before ?? wish) : wish
  if (!there.goal) return text
  const { parts, present } = presentOf(there, facts)
  // Of a plan for a single clip, nobody has to say which.
  return present.state === 'made' || parts.length > 1
    ? withPartsNumbered(text, parts, isAnswer)
    : text
}
