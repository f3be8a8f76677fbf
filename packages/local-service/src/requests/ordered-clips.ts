import type { MarkedPassage } from '@kavrix/request-reader'

import { countNamed } from './marked/counts.ts'
import { type Place, placesMarked } from './marked/film-parts.ts'
import { fractionIn } from './marked/fractions.ts'
import { inDigits, numbersIn } from './marked/numbers.ts'
import { sharesIn } from './marked/shares.ts'
import type { Reading } from './reading.ts'
import { topicNamed, topicPhraseOf } from './topic-phrases.ts'
import { LONGEST_CLIP_MS } from './words/asked-length.ts'
import { namesHeld } from './words/moods.ts'
import { type AskedTopic, isWithin, type WantedTopic } from './words/topics.ts'

/** All of them together, or the one that tells that: "4 clips, two for the singers and two for the sponsors" */
function countOf(numbers: MarkedPassage[]): number {
  const counts = numbers.map(({ text }) => (fractionIn(text) ? 0 : (countNamed(text) ?? 0)))
  const sum = counts.reduce((all, count) => all + count, 0)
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

const wordsBehind = ({ text }: Reading, { start, text: { length } }: MarkedPassage): string =>
  text.slice(start + length)

/** "The snow and two more", "the hippo song & 2 others" */
function isBesideStories(said: Reading, number: MarkedPassage): boolean {
  const isOfOthers = /^ (?:others?|more|further)\b/i.test(wordsBehind(said, number))
  const isNamed = said.passages.some(({ mark, start }) => mark === 'wanted' && start < number.start)
  return isNamed && (number.mark === 'further' || isOfOthers)
}

/** The number that somebody says, as one or in its parts. */
function numberIn(said: Reading, numbers: MarkedPassage[]): number | undefined {
  const { text, passages } = said
  // "3 about the bakery, one of them about the oven" are three.
  const whole = numbers.filter(
    (each, at) => at === 0 || !/^ of (?:them|these|those|which)\b/i.test(wordsBehind(said, each)),
  )
  const counts = whole.filter(({ mark }) => mark === 'count')
  const totals = counts.filter((each) => passages[passages.indexOf(each) + 1]?.mark !== 'wanted')
  // "One for Instagram and one for YouTube", but "10 clips? No, 3" and "between 3 and 5"
  const isFurther = ({ start }: MarkedPassage): boolean =>
    /(?<!\bbetween \S+ )\band $/i.test(text.slice(0, start))
  const total = countOf(totals.slice(totals.findLastIndex((number) => !isFurther(number))))
  if (total) return total
  if (counts.length > 0) return countOf(counts)
  const shares = sharesIn(passages)
  // "One for each animal: goats, bees, dog"
  if (whole.length === 0) return shares.reduce((sum, { count }) => sum + count, 0) || undefined
  // "A clip on the power cut, and one on the strike"
  const open = passages.filter(
    ({ mark, start, text: phrase }) =>
      mark === 'wanted' &&
      start < whole[0]!.start &&
      !shares.some((each) => each.phrase === phrase),
  )
  const sum = countOf(whole)
  return sum && sum + open.length
}

const SEVERAL =
  /\b(?:clips|shorts|reels|tiktoks|moments|highlights|videos|bits|parts|every\p{L}*|whenever)\b/iu
/** Whether words speak of clips without telling how many. */
export const namesSeveral = (text: string): boolean => SEVERAL.test(text)

/** "The bit from 3:00 to 4:30" */
const isOfClipLength = ({ from, to }: Place): boolean =>
  from.share === to.share && to.ms - from.ms <= LONGEST_CLIP_MS

/** "45 minutes", "3 years old" */
const TIME =
  /\d+(?:[.:]\d+)*[ -]?(?:s|secs?|seconds?|m|mins?|minutes?|h|hours?|days?|weeks?|years?)\b/g

/** "There are 9 songs, and I want one clip each": the only number that counts for nothing else */
function countOfEach({ text, passages }: Reading, each: MarkedPassage): number | undefined {
  const beside = passages.reduce((left, passage) => left.replace(passage.text, ''), text)
  const [size = 1, ...others] = new Set(numbersIn(inDigits(beside).replaceAll(TIME, '')))
  return size > 1 && others.length === 0 ? size * (countNamed(each.text) ?? 1) : undefined
}

/** The number that nobody says: each story is a clip, and a theme, as in "clips about prices", may be any number. */
function numberMeant(said: Reading, topics: AskedTopic[]): number | undefined {
  const { text, subjects, passages } = said
  if (topics.length > 1) return topics.length
  if (subjects.includes('single')) return 1
  const each = passages.find(({ mark }) => mark === 'each')
  if (each) return countOfEach(said, each)
  const isOfSeveral = namesSeveral(text) || topics.some(({ phrase }) => namesHeld(phrase))
  if (topics.length === 1 && !isOfSeveral) return 1
  const parts = placesMarked(passages).filter(isOfClipLength).length
  return parts > (isOfSeveral ? 1 : 0) ? parts : undefined
}

/** "The moose has to be in there", "the others you can pick" */
const AMONG =
  /\b(?:be|is|are) in (?:it|there)\b|\binclud\p{L}*|\b(?:has|have|needs?) to be\b|\bmust be\b|\b(?:rest|others?)\b[^.!?]*\b(?:you|whatever|any\p{L}*|idc|i don't (?:care|mind))\b/iu
/** Whoever names what has to be among them gets that, and the strongest others. */
export const isAmongOthers = (text: string): boolean => AMONG.test(text)

/** "2 more about bread" are two where there are none yet. */
const NUMBERS = new Set<MarkedPassage['mark']>(['count', 'some', 'further'])

type OrderedClips = {
  /** The number that somebody says */
  told?: number
  /** The one that follows from it, or from what is named */
  count?: number
  about: WantedTopic[]
}

/** How many clips a first message orders, and what each of them is about. */
export function clipsOrdered(said: Reading): OrderedClips {
  const topics = topicsIn(said.passages, 'wanted')
  const numbers = said.passages.filter(({ mark }) => NUMBERS.has(mark))
  const beside = numbers.filter((each) => isBesideStories(said, each))
  const own = numberIn(
    said,
    numbers.filter((each) => !beside.includes(each)),
  )
  const named = own ?? (beside.length > 0 ? topics.length : undefined)
  const told = named && named + countOf(beside)
  const count = told ?? numberMeant(said, topics)
  const shares = sharesIn(said.passages)
  // Of a list, each thing has a clip of its own, whatever number comes later.
  const isList =
    shares.every((share) => share.count === 1) &&
    (beside.length > 0 || (topics.length > 1 && topics.length === count))
  const isOfSome = isAmongOthers(said.text) && topics.length < (count ?? 0)
  const about = topics.map((topic): WantedTopic => {
    const share = shares.find(({ phrase }) => topicPhraseOf(phrase) === topic.phrase)
    const own = share?.count ?? (isList || isOfSome ? 1 : undefined)
    // "2 clips where she laughs"
    const isOfAll = topics.length === 1 && own === count
    return own && !isOfAll ? { ...topic, count: own } : topic
  })
  return { told, count, about }
}
