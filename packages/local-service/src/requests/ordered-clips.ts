import type { MarkedPassage } from '@kavrix/request-reader'

import { isOfClipLength, type Place, placesMarked } from './lists/places.ts'
import { countNamed } from './marked/counts.ts'
import { endOf } from './marked/passages.ts'
import { sharesIn } from './marked/shares.ts'
import { areBothWanted } from './marked/whole-beside.ts'
import type { Reading } from './reading.ts'
import { topicNamed, topicPhraseOf } from './topic-phrases.ts'
import { type AskedTopic, isWithin, type WantedTopic } from './words/topics.ts'

const sumOf = (numbers: number[]): number => numbers.reduce((sum, number) => sum + number, 0)

/** All of them together, or the one that tells that */
export function countOf(numbers: MarkedPassage[]): number {
  const counts = numbers.map(({ text }) => countNamed(text) ?? 0)
  const sum = sumOf(counts)
  // "4 clips, two for the singers and two for the sponsors"
  return counts.length > 2 && counts.includes(sum / 2) ? sum / 2 : sum
}

/** "The oldest pupil" is another than "the first pupil". */
const isSaidIn = (topic: AskedTopic, other: AskedTopic): boolean =>
  isWithin(topic, other) && (topic.details ?? []).every((each) => other.details?.includes(each))

/** Each once, in however many sentences it is spoken of. */
export const topicsIn = (passages: MarkedPassage[], mark: MarkedPassage['mark']): AskedTopic[] =>
  passages
    .filter((each) => each.mark === mark)
    .map(({ text }) => topicNamed(topicPhraseOf(text)))
    .reduce<AskedTopic[]>((topics, topic) => {
      const isNew = topic.stems.length > 0 && !topics.some((each) => isSaidIn(topic, each))
      return isNew ? [...topics, topic] : topics
    }, [])

const wordsBehind = ({ text }: Reading, passage: MarkedPassage): string =>
  text.slice(endOf(passage))

/** "Two of them" */
export const isOfThem = (said: Reading, number: MarkedPassage): boolean =>
  /^ of (?:them|these|those|which)\b/i.test(wordsBehind(said, number))

const isOfTopic = ({ passages }: Reading, number: MarkedPassage): boolean =>
  passages[passages.indexOf(number) + 1]?.mark === 'wanted'

/** "2 more about bread" are two where there are none yet. */
const NUMBERS = new Set<MarkedPassage['mark']>(['count', 'some', 'further'])

/** "The snow and two more", "the hippo song & 2 others" */
function isBesideStories(said: Reading, number: MarkedPassage): boolean {
  const isOfOthers = /^ (?:others?|more|further)\b/i.test(wordsBehind(said, number))
  const isNamed = said.passages.some(({ mark, start }) => mark === 'wanted' && start < number.start)
  return isNamed && (number.mark === 'further' || isOfOthers)
}

/** The number that somebody says. */
function numberIn(said: Reading, numbers: MarkedPassage[]): number | undefined {
  const { text, passages } = said
  // "3 about the bakery, one of them about the oven" are three.
  const hasTotal = numbers.some(({ mark }) => mark === 'count')
  const isPart = (each: MarkedPassage): boolean =>
    (hasTotal && each.mark === 'some' && isOfTopic(said, each)) || isOfThem(said, each)
  const whole = numbers.filter((each, at) => at === 0 || !isPart(each))
  const totals = whole.filter((each) => !isOfTopic(said, each))
  const each = passages.find(({ mark }) => mark === 'each')
  const topics = passages.filter(({ mark }) => mark === 'wanted').length
  // "One for each animal: goats, bees, dog", "one for each speaker, there are 4"
  if (each && topics > 1) return (countNamed(each.text) ?? 1) * topics
  // "One for Instagram and one for YouTube", but "10 clips? No, 3" and "between 3 and 5"
  const isFurther = ({ start }: MarkedPassage): boolean =>
    /(?<!\bbetween \S+ )\band $/i.test(text.slice(0, start))
  const told = countOf(totals.slice(totals.findLastIndex((number) => !isFurther(number))))
  if (told || whole.length === 0) return told || undefined
  // "A clip on the power cut, and one on the strike"
  const { mark, start } = whole[0]!
  const before = passages.filter((each) => each.mark === 'wanted' && each.start < start)
  const counts = whole.map((each) => countNamed(each.text) ?? 0)
  return sumOf(counts) + (mark === 'some' ? before.length : 0)
}

const SEVERAL = /\b(?:clips|shorts|reels|tiktoks|moments|highlights|videos|bits|parts)\b/i
/** Whether words speak of clips without telling how many. */
export const namesSeveral = (text: string): boolean => SEVERAL.test(text)

/** "One reel out of these", "1:04 to 1:24 and 3:10 to 3:40 in one" */
export const TOGETHER =
  /\b(?:together|(?:combin|merg|join|stitch)e?d?|compilation|montage|back to back|one after (?:the other|another))\b|\b(?:in|into|as|to) (?:a single|one)\b(?! each)|\b(?:one|a single) (?:\p{L}+ )?(?:clip|short|reel|tiktok|video)\b(?! (?:each|per|for))/iu

/** The number that nobody says: each story is a clip, and a theme, as in "clips about prices", may be any number. */
function numberMeant({ text, subjects, passages }: Reading, stories: number): number | undefined {
  if (stories > 1) return stories
  if (subjects.includes('single')) return 1
  if (areBothWanted(text) && !namesSeveral(text)) return 1
  const isTheme = namesSeveral(text) || passages.some(({ mark }) => mark === 'each')
  if (stories === 1 && !isTheme) return 1
  const shown = placesMarked(passages).filter(({ isOut }) => !isOut)
  // "From 5:00 to 15:00" may hold any number.
  const isOfOne = (place: Place): boolean =>
    isOfClipLength(place) || (!isTheme && place.isWithin === true && place.name !== undefined)
  if (shown.length > 1 && shown.every(isOfClipLength) && TOGETHER.test(text)) return 1
  return shown.length > 1 ? shown.length : shown.filter(isOfOne).length || undefined
}

/** "2 clips about bread, 3 clips about cake": the last number is no more the sum than the first one is. */
function withParts(said: Reading): Reading {
  const numbers = said.passages.filter(({ mark }) => NUMBERS.has(mark))
  const areParts = numbers[0]?.mark === 'some' && numbers.every((each) => isOfTopic(said, each))
  const partOf = (each: MarkedPassage): MarkedPassage =>
    each.mark === 'count' ? { ...each, mark: 'some' } : each
  return areParts ? { ...said, passages: said.passages.map(partOf) } : said
}

type OrderedClips = {
  /** The number that somebody says */
  told?: number
  /** The one that follows from it, or from what is named */
  count?: number
  about: WantedTopic[]
}

/** How many clips a first message orders, and what each of them is about. */
export function clipsOrdered(reading: Reading): OrderedClips {
  const said = withParts(reading)
  const topics = topicsIn(said.passages, 'wanted')
  const numbers = said.passages.filter(({ mark }) => NUMBERS.has(mark))
  const beside = numbers.filter((each) => isBesideStories(said, each))
  const own = numberIn(
    said,
    numbers.filter((each) => !beside.includes(each)),
  )
  const meant = own ?? (beside.length > 0 ? topics.length : numberMeant(said, topics.length))
  const count = meant && meant + countOf(beside)
  const told = own || beside.length > 0 ? count : undefined
  const shares = sharesIn(said.passages)
  const isOfEach =
    shares.every((share) => share.count === 1) &&
    (beside.length > 0 || (topics.length > 1 && topics.length === count))
  const about = topics.map((topic): WantedTopic => {
    const share = shares.find(({ phrase }) => topicPhraseOf(phrase) === topic.phrase)
    const own = share?.count ?? (isOfEach ? 1 : undefined)
    return own ? { ...topic, count: own } : topic
  })
  // "2 about the roof, 3 about the cellar", or "3 about the cellar, one of them about the dog"
  const isOfSome = [about, shares].every(
    (all) => sumOf(all.map((each) => each.count ?? 0)) < (count ?? 0),
  )
  return {
    told,
    count,
    about: about.map((topic) => (topic.count && isOfSome ? { ...topic, isOfSome } : topic)),
  }
}
