import { isDeepStrictEqual } from 'node:util'

import { ASKER, namesAnswers, namesAsker } from '../marked/asker.ts'
import { namesQuestionRound, QUESTION_ROUND } from '../marked/question-round.ts'
import { LONGEST_CLIP_MS } from '../words/asked-length.ts'
import { inDigits } from '../words/numbers.ts'
import { EDGE } from './edges.ts'
import { partListsIn } from './lists.ts'
import type { Passage } from './marked-parts.ts'
import { spanNamed } from './named-spans.ts'
import type { Part } from './parts.ts'
import { END, isOfWords, type Span, START } from './points.ts'
import { phraseOf } from './span-phrases.ts'
import { MINUTE, SECOND } from './times.ts'

/** A stretch of the video that is to be shown, or to be left out. */
export type Place = Span & {
  phrase: string
  isOut: boolean
  /** Only what is asked there, with its answers where that is a part of its own */
  isOfQuestions?: true
  /** Its answers stay in any case. */
  isOfAsker?: true
  /** A clip is to be found there, and need not show all of it. */
  isWithin?: true
  /** What stands beside its times */
  name?: string
  /** The film that it is a part of, by its word */
  film?: string
  /** So many clips are to be found there, of a number that is told of each place. */
  count?: number
}

const isStretch = ({ from, to }: Span): boolean =>
  from.share < to.share || (from.share === to.share && from.ms < to.ms)

/** Whether both are the same part, though only one may tell of which film. */
export const isSamePart = (one: Place, other: Place): boolean =>
  isDeepStrictEqual(
    [one.from, one.to, one.isOfQuestions],
    [other.from, other.to, other.isOfQuestions],
  ) &&
  (one.film === other.film || !one.film || !other.film)

/** Each place once: what is said last of it counts. */
export const placesWith = (earlier: Place[], later: Place[]): Place[] =>
  later.reduce((places, place) => {
    const same = places.find((each) => isSamePart(each, place))
    const name = place.name ?? same?.name
    return [...places.filter((each) => each !== same), name ? { ...place, name } : place]
  }, earlier)

/** "30 seconds", but not "2 minutes 30 seconds" */
const IN_SECONDS = /\b0:\d\d\b|(?<!\bm\p{L}* (?:and )?)\b\d+ ?s(?:ecs?|econds?)?\b/u

/** "The first 20 and the last 30 seconds", "20 seconds off the start and 30 off the end" are two. */
const NEXT_EDGE =
  /,? (?:and|&) (?=(?:the )?(?:last|final|closing)\b|(?:[\p{L}\d]+ ){1,3}(?:off|from|at) the (?:start|beginning|end)\b)/iu

/** "A clip from", where a place follows */
export const CLIP_FROM = String.raw`\b(?:clip|short|reel|tiktok|video|one|moment|highlight|story|quote|something) (?:from|out of|of|in|within) (?:within )?`
const CLIP_WITHIN = new RegExp(`^(?:${CLIP_FROM}|within )`, 'i')
const IS_EDGE = /^the /

/**
 * "One clip from the first two minutes" is found there, and one "from 1:00 to 2:00" or "of the first 30
 * seconds" is all of that.
 */
function placeBehind(opening: string, part: PartSaid, said: string, isOut: boolean): Place {
  const own = placeOf(part, said, isOut)
  const isLong = own.from.share !== own.to.share || own.to.ms - own.from.ms > MINUTE
  const isFound = opening !== '' && isLong && IS_EDGE.test(own.phrase)
  const isWithin = /^within $/i.test(opening) || isFound
  return isWithin ? placeOf({ ...part, isWithin }, said, isOut) : own
}

/**
 * What words name that are known to name a part of the video; none where nobody can tell which.
 * Without a unit they mean minutes, unless a place in the same message is told in seconds.
 */
export function placesNamed(words: string, isOut: boolean, allPlaces = words): Place[] {
  const [opening = ''] = CLIP_WITHIN.exec(words) ?? []
  const place = words.slice(opening.length)
  if (namesQuestionRound(place))
    return [{ phrase: QUESTION_ROUND, from: START, to: END, isOut, isOfQuestions: true }]
  // "Only her answers" leaves out the questions.
  if (isOut ? namesAsker(place) : namesAnswers(place)) {
    const whole = { from: START, to: END, isOut: true }
    return [{ phrase: ASKER, ...whole, isOfQuestions: true, isOfAsker: true }]
  }
  const bareMs = IN_SECONDS.test(inDigits(allPlaces)) ? SECOND : MINUTE
  return place.split(NEXT_EDGE).flatMap((part): Place[] => {
    const span = spanNamed(part, bareMs)
    const timed = partListsIn(part).flatMap(({ parts }) => parts)
    const parts = timed.length > 0 ? timed : span ? [span] : []
    if (isOut && EDGE.test(part)) return []
    return parts.filter(isStretch).map((each) => placeBehind(opening, each, part, isOut))
  })
}

const TOLD_FROM = 'what is said from '

/** A place as the topic of one clip beside others, which are from anywhere; nothing where clips are to be found in it. */
export const topicOfPlace = ({ phrase, isOut, isWithin, isOfQuestions }: Place) =>
  isOut || isWithin || isOfQuestions ? undefined : `${TOLD_FROM}${phrase}`

export const placeOfTopic = (phrase: string): Place | undefined =>
  phrase.startsWith(TOLD_FROM) ? placesNamed(phrase.slice(TOLD_FROM.length), false)[0] : undefined

type PartSaid = Omit<Part, 'start' | 'end'>

function placeOf(part: PartSaid, said: string, isOut: boolean): Place {
  const { from, to, isWithin, name, film, count, words = said } = part
  const phrase = `${isWithin ? 'within ' : ''}${phraseOf(words, { from, to })}`
  return {
    phrase: film ? `${phrase} of ${film}` : phrase,
    from,
    to,
    isOut,
    ...(isWithin && { isWithin }),
    ...(name && { name }),
    ...(film && { film }),
    ...(count !== undefined && { count }),
  }
}

/** The parts that a message takes clips from, or leaves out. */
export function placesMarked(passages: Passage[]): Place[] {
  const marked = passages.filter(({ mark }) => mark === 'from' || mark === 'leftOut')
  const together = marked.map(({ text }) => text).join('; ')
  return marked.flatMap(({ mark, text, parts }) => {
    const isOut = mark === 'leftOut'
    if (!parts) return placesNamed(text, isOut, together)
    const [opening = ''] = CLIP_WITHIN.exec(text) ?? []
    const said = text.slice(opening.length)
    return parts.map((part) => placeBehind(opening, part, said, part.isOut ?? isOut))
  })
}

/** Whether a place is a clip as it is. */
export function isOfClipLength(place: Span & Partial<Place>): boolean {
  const { from, to, isWithin, isOfQuestions } = place
  // From some words to the end may be an hour.
  if (isOfWords(place)) return [from, to].every(({ said, ms }) => said !== undefined || ms > 0)
  return (
    !isWithin && !isOfQuestions && from.share === to.share && to.ms - from.ms <= LONGEST_CLIP_MS
  )
}

/** The parts that each become a clip, where a request names as many as there are to be. */
export function partsOfClips(places: Place[], count = 1): Place[] {
  const shown = places.filter(({ isOut }) => !isOut)
  return shown.length >= count && shown.every(isOfClipLength) ? shown : []
}

const within = (ms: number, durationMs: number): number => Math.min(durationMs, Math.max(0, ms))

/** Where a place lies in a video of this length. */
export const stretchOfPlace = ({ from, to }: Span, durationMs: number) => ({
  startMs: within(from.share * durationMs + from.ms, durationMs),
  endMs: within(to.share * durationMs + to.ms, durationMs),
})
