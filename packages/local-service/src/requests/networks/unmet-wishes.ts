import type { Understanding, Wish } from '@kavrix/request-reader'

import { isSmallWord, wordsIn } from '../../english/words.ts'
import type { GrammarReading } from '../grammar/grammar-reading.ts'
import type { AskedLength } from '../words/asked-length.ts'
import { isMood, moodIn } from '../words/moods.ts'
import { isGiven, isOfCaptions, isPublishing, isUsualLength } from './given-wishes.ts'
import { lengthIn } from './understood-length.ts'

/** How the videos are to be, and will not be unless somebody sees to it; in the person's own words. */
export type Unmet = {
  /** What the editor does, or nobody */
  beyond: string[]
  /** "Big white subtitles" */
  captionLooks: string[]
  /** What nobody here can judge: "funny" */
  tastes: string[]
  /** "As short as possible" */
  vagueLengths: string[]
  /** "One of 15 seconds and one of 2 minutes" */
  isOfSeveralLengths: boolean
}

/** "10 clips? No way" is hardly a wish. */
const LIKELY = 0.5
/** "Something funny" is hardly anything else. */
const LIKELY_MOOD = 0.2
/** From here on it is one that the grammar knows as such. */
const POSSIBLE = 0.1

type Stretch = { start: number; text: string }

const endOf = ({ start, text }: Stretch): number => start + text.length

const isLinked = (text: string, left: Stretch, right: Stretch): boolean =>
  /^[\s,]*$/.test(text.slice(endOf(left), right.start))

/** "B-roll" */
const REST_OF_WORD = /^-?[\p{L}'’]*/u
const NEXT_WORD = /^(?: [\p{L}'’]+)?/u
/** "From the second" */
const OPEN_END = /\b(?:the|an?|his|her|my|our|their|first|second|third|last|next|more|less)$/i

/** "Cut out whenever we're both silent" is one wish, even if a word of it is doubted. */
function joined(text: string, wishes: Wish[]): Wish[] {
  const all: Wish[] = []
  for (const wish of wishes) {
    const before = all.at(-1)
    const isOne = before && /^(?: [\p{L}'’]+){0,2} $/u.test(text.slice(endOf(before), wish.start))
    if (isOne) all.pop()
    const start = isOne ? before.start : wish.start
    const [rest] = (OPEN_END.test(wish.text) ? NEXT_WORD : REST_OF_WORD).exec(
      text.slice(endOf(wish)),
    )!
    all.push({ ...wish, start, text: text.slice(start, endOf(wish) + rest.length) })
  }
  return all
}

/** A wish with what it speaks of: "put the snow first, then the dog". */
function quotesOf(text: string, wishes: Wish[], { passages }: Understanding): string[] {
  const named = passages.filter(({ part }) => part === 'wanted')
  const quotes: Stretch[] = []
  for (const wish of wishes) {
    const before = quotes.at(-1)
    const next = named.find((each) => text.slice(endOf(wish), each.start) === ' ')
    const end = endOf(next ?? wish)
    const isGoingOn = before !== undefined && isLinked(text, before, wish)
    const start = isGoingOn ? before.start : wish.start
    if (isGoingOn) quotes.pop()
    quotes.push({ start, text: text.slice(start, end) })
  }
  return quotes
    .map((quote) =>
      quote.text.replace(/^(?:\W|(?:and|but|also|please|pls|so)\b)+|[\s,;:.!–-]+$/gi, ''),
    )
    .filter((quote) => wordsIn(quote).some((word) => !isSmallWord(word.toLowerCase())))
    .filter((quote) => !/^half$/i.test(quote))
}

const JOINT = /(\s*(?:[,;&+]|\b(?:and|but|plus|or|nor)\b)\s*)/i

/** Of "with captions and some music", only the music is to be told. */
function withoutGiven(wish: Wish, reading: GrammarReading): Wish[] {
  let start = wish.start
  const parts: Wish[] = []
  for (const text of wish.text.split(JOINT)) {
    if (text !== '' && !JOINT.test(text)) parts.push({ ...wish, text, start })
    start += text.length
  }
  const open = parts.filter(({ text }) => !isGiven(text, reading))
  return open.length === parts.length ? [wish] : open
}

/** Whether other parts of the reading have any of its words. */
const isTold = (wish: string, all: Stretch[]): boolean =>
  wordsIn(wish).some(
    (word) => !isSmallWord(word.toLowerCase()) && all.some(({ text }) => text.includes(word)),
  )

const lengthsIn = (wishes: Wish[]): AskedLength[] =>
  wishes.flatMap(({ text }) => lengthIn(text) ?? [])

const isApart = (lengths: AskedLength[]): boolean =>
  lengths.some((left) => lengths.some((right) => left.mostMs < right.leastMs))

/** "One clip per question", "don't tell the whole story": nobody here can see to it. */
const NEVER =
  /\b(?:one|a clip|a video|each) (?:per|for each|for every|with one) (?:question|answer)\b|\bone question and (?:the|its) (?:\w+ )?answer\b|\b(?:don't|do not|without) (?:tell|spoil|reveal|give away|telling|spoiling|revealing|giving away)\b[^.,;!?]*/gi

/** What has to be said of the wishes that are not read elsewhere. */
export function unmetIn(
  text: string,
  understanding: Understanding,
  reading: GrammarReading,
): Unmet {
  const wished = understanding.wishes.filter(
    (wish) => wish.likelihood >= (isMood(wish.text) ? LIKELY_MOOD : LIKELY),
  )
  const wishesOf = (manner: Wish['manner']): Wish[] =>
    wished.filter((wish) => wish.manner === manner)
  const lengths = wishesOf('length')
  const others = joined(text, wishesOf('other')).flatMap((wish) => withoutGiven(wish, reading))
  const quotes = quotesOf(text, others, understanding)
  const isPossible = (wish: string): boolean =>
    isPublishing(wish) ||
    understanding.mannerLikelihoodOf((word) => wish.includes(word)) >= POSSIBLE
  const overlooked = reading.beyond.filter(
    (wish) =>
      !isGiven(wish, reading) &&
      !quotes.some((quote) => quote.includes(wish)) &&
      !isTold(wish, [...wished, ...understanding.passages]) &&
      isPossible(wish),
  )
  const isLeftOut = (wish: string): boolean =>
    understanding.passages.some((each) => each.part === 'unwanted' && wish.includes(each.text))
  const never = (text.match(NEVER) ?? []).filter((wish) => !isLeftOut(wish))
  const moods = quotes.filter(isMood)
  const mood = moods.length > 0 ? undefined : moodIn(text)
  const tastes = mood ? [mood] : moods
  const captionLooks = quotes.filter((quote) => !tastes.includes(quote) && isOfCaptions(quote))
  const known = [...tastes, ...captionLooks]
  return {
    tastes,
    captionLooks,
    beyond: [
      ...overlooked,
      ...quotes.filter((quote) => !known.includes(quote) && !(mood && quote.includes(mood))),
      ...never.filter((wish) => !quotes.some((quote) => quote.includes(wish))),
    ],
    vagueLengths: lengths
      .filter((wish) => lengthsIn([wish]).length === 0 && !isUsualLength(wish.text))
      .map((wish) => wish.text),
    isOfSeveralLengths: isApart(lengthsIn(lengths)),
  }
}
