import type { MarkedPassage } from '@kavrix/request-reader'

import { countNamed } from './marked/counts.ts'
import { fractionIn } from './marked/fractions.ts'
import { sharesIn } from './marked/shares.ts'
import { numberMeant } from './number-meant.ts'
import {
  countOf,
  isBesideStories,
  isOfSome,
  numberIn,
  OF_THEM,
  wordsBehind,
} from './number-said.ts'
import type { Reading } from './reading.ts'
import { countedByShape } from './shapes-counted.ts'
import { isOnlyTalk, topicNamed, topicPhraseOf } from './topic-phrases.ts'
import { withWhoIsMeant } from './who-is-meant.ts'
import { likeOf } from './words/moods.ts'
import { type AskedTopic, isWithin, type WantedTopic } from './words/topics.ts'

/** "The oldest pupil" is another than "the first pupil". */
const isSaidIn = (topic: AskedTopic, other: AskedTopic): boolean =>
  isWithin(topic, other) && (topic.details ?? []).every((each) => other.details?.includes(each))

/** Each once, in however many sentences it is spoken of. */
export const topicsIn = (
  { text: whole, passages }: Reading,
  mark: MarkedPassage['mark'],
): AskedTopic[] =>
  passages
    .filter((each) => each.mark === mark && !isOnlyTalk(each, whole))
    .map(({ text, start }) => withWhoIsMeant(text, { text: whole, start }))
    .map((text) => topicNamed(topicPhraseOf(text)))
    .reduce<AskedTopic[]>((topics, topic) => {
      const isNew = topic.stems.length > 0 && !topics.some((each) => isSaidIn(topic, each))
      return isNew ? [...topics, topic] : topics
    }, [])

/** "The moose has to be in there", "the others you can pick" */
const AMONG =
  /\b(?:be|is|are) in (?:it|there)\b|\binclud\p{L}*|\b(?:has|have|needs?) to be\b|\bmust be\b|\b(?:whatever|anything) else\b|\b(?:rest|others?)\b[^.!?]*\b(?:you|whatever|any\p{L}*|idc|i don't (?:care|mind))\b/iu
/** Whoever names what has to be among them gets that, and the strongest others. */
export const isAmongOthers = (text: string): boolean => AMONG.test(text)

/** "2 more about bread" are two where there are none yet. */
const NUMBERS = new Set<MarkedPassage['mark']>(['count', 'some', 'further'])

/** "Three clips. The soup would be wonderful", but not "three clips about the soup" */
const isNamedAlone = ({ text, passages }: Reading, { phrase }: AskedTopic): boolean =>
  passages.some(
    (each) =>
      each.mark === 'wanted' &&
      topicPhraseOf(each.text) === phrase &&
      /[.!?\u23ce]\W*(?:\p{L}+ ){0,3}$/u.test(text.slice(0, each.start)) &&
      !/\b(?:about|on|of|with|where|from) $/i.test(text.slice(0, each.start)),
  )

export type OrderedClips = {
  /** The number that somebody says */
  told?: number
  /** The one that follows from it, or from what is named */
  count?: number
  about: WantedTopic[]
  /** Each clip is named, or was said to be any: whoever says that of a plan wants nothing else of it. */
  isAll?: boolean
  /** The number that is said is that of the things that are named. */
  isCounted?: true
}

const isNumber = ({ mark }: MarkedPassage): boolean => NUMBERS.has(mark)

const OPENING = /\b(?:start|begin|open|kick)\w* (?:it |them )?(?:off )?with (?:the |my |our )?$/i

/** "The goose one", "start with the goose" */
const isSingle = (said: Reading, passage: MarkedPassage): boolean =>
  /^ (?:one|first)\b/i.test(wordsBehind(said, passage)) ||
  OPENING.test(said.text.slice(0, passage.start))

/** "Four funny clips of her, the goose one too", "3 about bread, the oven has to be one of them": what all are about */
export function themeIn(said: Reading): MarkedPassage | undefined {
  const { text, passages } = said
  const number = passages.find(isNumber)
  const [theme, ...others] = passages.filter(
    (each) => each.mark === 'wanted' && likeOf(each.text) === undefined,
  )
  if (!number || !theme || (countNamed(number.text) ?? 0) <= others.length) return undefined
  const between = text.slice(number.start + number.text.length, theme.start)
  const areAmong = isAmongOthers(text) || others.every((each) => isSingle(said, each))
  const isOfAll =
    others.length > 0 && areAmong && /^[^,.;:!?]* (?:about|on|of|with) $/.test(between)
  return isOfAll ? theme : undefined
}

type WholeList = { counts: Map<string, number>; sum: number; isAll: boolean }

/** What a message lists, each thing once unless it says how many; `open` ones may be about anything. */
function listedBeside(
  { passages }: Reading,
  open: MarkedPassage[],
  total?: MarkedPassage,
): Omit<WholeList, 'isAll'> {
  const left = passages
    .filter((each) => each !== total && !open.includes(each))
    .map((each) => (isNumber(each) ? { ...each, mark: 'some' as const } : each))
  const shares = sharesIn(left)
  const topics = left.filter(({ mark }) => mark === 'wanted')
  const counts = new Map(
    topics.map(({ text }) => {
      const own = shares.find(({ phrase }) => phrase === text)
      return [topicPhraseOf(text), own?.count ?? 1]
    }),
  )
  const sum = [...counts.values()].reduce((all, count) => all + count, 0) + countOf(open)
  return { counts, sum }
}

/**
 * A list that says all: the number that somebody names is that of the things in it, as in "three: the soup, and
 * two funny ones", or what is still missing is counted behind them, as in "the soup, the sheep, and one more".
 */
function wholeListIn(said: Reading): WholeList | undefined {
  const { passages } = said
  const numbers = passages.filter(isNumber)
  const isFollowed = (number: MarkedPassage): boolean =>
    passages[passages.indexOf(number) + 1]?.mark === 'wanted'
  const open = numbers.filter((each) => isBesideStories(said, each) && !isFollowed(each))
  const things = passages.filter(({ mark }) => mark === 'wanted').map(({ start }) => start)
  // It stands before all that it counts, or behind: "the soup, and two funny ones" are no two.
  const isTotalOf = ({ start, ...each }: MarkedPassage): boolean =>
    !isBesideStories(said, { start, ...each }) &&
    (things.every((thing) => thing > start) || things.every((thing) => thing < start)) &&
    !OF_THEM.test(wordsBehind(said, { start, ...each })) &&
    (numbers.length === 1 ||
      !isOfSome(
        said,
        passages.find((other) => other.start === start)!,
      ))
  for (const total of numbers.filter(isTotalOf)) {
    const list = listedBeside(
      said,
      open.filter((each) => each !== total),
      total,
    )
    const isTotal = countNamed(total.text) === list.sum && !fractionIn(total.text)
    if (isTotal && list.sum > 1 && list.counts.size > 0)
      return { ...list, isAll: total.mark !== 'further' }
  }
  const isOpen = numbers.length > 0 && numbers.every((each) => isBesideStories(said, each))
  return isOpen ? { ...listedBeside(said, open), isAll: true } : undefined
}

/** How many clips a first message orders, and what each of them is about. */
export function clipsOrdered(said: Reading): OrderedClips {
  const topics = topicsIn(said, 'wanted')
  const ofShapes = countedByShape(said)
  const list = ofShapes ? undefined : wholeListIn(said)
  if (list) {
    const about = topics.map((topic) => ({ ...topic, count: list.counts.get(topic.phrase) ?? 1 }))
    return { told: list.sum, count: list.sum, about, isAll: list.isAll, isCounted: true }
  }
  const numbers = said.passages.filter(isNumber)
  const told = ofShapes ? Math.max(ofShapes, topics.length) : numberIn(said, numbers)
  const count = told ?? numberMeant(said, topics)
  const shares = sharesIn(said.passages)
  // Of a list, each thing has a clip of its own, whatever number comes later.
  const isList =
    shares.every((share) => share.count === 1) && topics.length > 1 && topics.length === count
  const isAmong = isAmongOthers(said.text) && topics.length < (count ?? 0)
  const theme = themeIn(said)
  const isTheme = ({ phrase }: AskedTopic): boolean =>
    theme !== undefined && topicPhraseOf(theme.text) === phrase
  const singles = said.passages
    .filter((each) => each.mark === 'wanted' && isSingle(said, each))
    .map(({ text }) => topicPhraseOf(text))
  const about = topics.map((topic): WantedTopic => {
    const share = shares.find(({ phrase }) => topicPhraseOf(phrase) === topic.phrase)
    const isAmongThem = !topic.like && (isAmong || singles.includes(topic.phrase))
    const isOne = isList || (isAmongThem && !isTheme(topic))
    const own = isTheme(topic) ? undefined : (share?.count ?? (isOne ? 1 : undefined))
    // "2 clips where she laughs"
    const isOfAll = topics.length === 1 && own === count
    if (own && !isOfAll) return { ...topic, count: own }
    const isLoose = told !== undefined && topics.length < told && isNamedAlone(said, topic)
    return isLoose ? { ...topic, isLoose } : topic
  })
  const isOfEach = said.passages.some(({ mark }) => mark === 'each')
  return { told, count, about, isAll: isList && isOfEach }
}
