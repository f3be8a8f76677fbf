import { likenessOfStory } from '@kavrix/meaning'
import { quoteOf } from '@kavrix/speech/sentences'

import { stemOf } from '../english/words.ts'
import { type HeardVideo, wordsIn } from '../media/heard-video.ts'
import type { AskedTopic } from '../requests/index.ts'
import { type Film, speechIn } from './film.ts'
import { isGreeting } from './greetings.ts'
import type { LikelyPassage } from './likely-passage.ts'
import {
  asMeant,
  type FoundStory,
  isOnlyTouchedIn,
  meantByAll,
  OPENING_SENTENCES,
  toldAround,
} from './meant-stories.ts'
import { type Sentence, sentencesIn, spokenSentencesOf } from './sentences.ts'
import { storiesOf } from './stories.ts'
import { tellerOf } from './tellers.ts'
import { tellingWordsIn } from './telling-words.ts'

/** Of each sentence of each video */
export type KnownOfTopic = {
  /** How alike the meanings of it and of the topic are */
  likenesses?: number[][]
  /** How well its story meets what stories are to be like */
  likings?: number[][]
  /** The likeness for one who only looks for stories */
  sought?: number[][]
}

export type TopicSearch = {
  /** What tells the topic apart in these videos: "dating", of "dating in Japan". */
  telling: string
  /** What of that nobody says. */
  unsaid: string
  /** The topic as it was asked for, and as it is told apart. */
  wordings: string[]
  /** All passages, the likeliest first: by what each sentence of each video says of the topic, and by what is known */
  passagesBy: (known?: KnownOfTopic) => LikelyPassage[]
}

/**
 * Whoever describes a story wants it without what is to stay out, also where just that sentence tells most of it: the
 * next likeliest one of its story stands for it.
 */
export function besideUnwanted(film: Film, passages: LikelyPassage[]): LikelyPassage[] {
  const open = new Map(
    film.videos.map((video) => [
      video.source.mediaId,
      new Map(sentencesIn(speechIn(film, video)).map((each) => [each.startMs, each])),
    ]),
  )
  return passages.map((passage) => {
    const spoken = open.get(passage.mediaId)
    if (spoken?.get(passage.startMs)?.barred !== 'unwanted') return passage
    const [next] = (passage.sentences ?? [])
      .filter(({ startMs }) => spoken.get(startMs)?.barred === undefined)
      .toSorted((left, right) => right.likeness - left.likeness)
    const other = next && spoken.get(next.startMs)
    if (!other) return passage
    const { startMs, endMs, text } = other
    return { ...passage, startMs, endMs, quote: quoteIn(text) }
  })
}

const quoteIn = (text: string): string => quoteOf(text).replace(/[.,;]$/, '')

/**
 * A word that is said tells more than any likeness. Who describes a moment in several words tells all of its
 * story, and hardly any sentence holds them all.
 */
const WORTH_OF_WORDS = 1
const WORTH_IN_STORY = 2
/** Told near one end of a film, a story is in this part of it; one elsewhere has so much of its likeness. */
const SHARE_AT_END = 1 / 3
const ELSEWHERE = 0.5
const WORTH_OF_END = 2
const AT_VERY_END = 20
const SHORTEST_EDGE_MS = 8_000
const TOUCHED = 0.5
/** What a story is about, it mostly says at once. */
const WORTH_OF_OPENING = 3
const MOST_OF_TOPIC = 1 / 2
/** Whoever is asked for by their name is wanted with what they tell, and not where others speak of them. */
const WORTH_OF_TELLER = 5
/** A welcome names much of what is told later, and tells none of it. */
const SHARE_IN_GREETING = 0.3
/** The likeliest passage is surely meant with so much likeness, and with so little of it elsewhere. */
const SURE = { least: 3.5, mostElsewhere: 0.5 }
/** A place that says nearly as much of a topic as another one may be what is meant. */
const NEARLY = 0.7
const NEARLY_IN_PASSING = 0.33

type Story = { first: number; last: number }

/** "How it ends" is more than the last goodbye, and "how it begins" more than a welcome. */
function withWholeEdges(stories: Story[], sentences: Sentence[]): Story[] {
  const [opening, second, ...others] = stories
  const isShort = ({ first, last }: Story): boolean =>
    sentences[last]!.endMs - sentences[first]!.startMs < SHORTEST_EDGE_MS
  if (!opening || !second) return stories
  if (isShort(opening))
    return withWholeEdges([{ first: opening.first, last: second.last }, ...others], sentences)
  const [before, ending] = stories.slice(-2)
  return isShort(ending!)
    ? withWholeEdges(
        [...stories.slice(0, -2), { first: before!.first, last: ending!.last }],
        sentences,
      )
    : stories
}

export function topicSearchIn(videos: HeardVideo[], topic: AskedTopic): TopicSearch {
  const {
    telling,
    unsaid,
    said: saidIn,
    ofWords,
    whole,
  } = tellingWordsIn(videos.map(wordsIn)).saidOf(topic)

  /** How well a story lies where the topic says that it is told */
  const placed = (likeness: number, place: number, stories: number): number => {
    const { near } = topic
    if (!near) return likeness
    const away = (near.end === 'first' ? place : stories - 1 - place) / stories
    if (near.isAlone) return AT_VERY_END * (1 - away)
    return away <= SHARE_AT_END ? likeness + WORTH_OF_END * (1 - away) : ELSEWHERE * likeness
  }

  const storiesIn = (
    video: HeardVideo,
    shown: number,
    meant: number[] = [],
    liked: number[] = [],
    sought?: number[],
  ): FoundStory[] => {
    const said = saidIn[shown]!
    const { mediaId } = video.source
    const sentences = said.length > 0 ? spokenSentencesOf(wordsIn(video)) : []
    const told = said.map((weight, at) => weight + (meant[at] ?? 0))
    const stories = storiesOf(sentences)
    const parted = topic.near?.isAlone ? withWholeEdges(stories, sentences) : stories
    const tellers = parted.map(({ first, last }) => tellerOf(sentences.slice(first, last + 1)))
    const isToldBySeveral = new Set(tellers.filter(Boolean)).size > 1
    return parted.map(({ first, last }, place, { length }) => {
      const greets =
        !topic.near &&
        isGreeting(sentences.slice(first, last + 1), { place, stories: length }, 'likely')
      const worthOfNaming = greets ? SHARE_IN_GREETING : 1
      const own = told.slice(first, last + 1)
      const inStory = ofWords.reduce((sum, word) => {
        const [once = 0, again = 0, third = 0] = word[shown]!.slice(first, last + 1).toSorted(
          (left, right) => right - left,
        )
        return sum + WORTH_IN_STORY * once + again + third / 2
      }, 0)
      const opening = said.slice(first, Math.min(last + 1, first + OPENING_SENTENCES))
      const atOnce =
        whole > 0 ? Math.min(1, opening.reduce((sum, each) => sum + each, 0) / whole) : 0
      const teller = tellers[place]
      const isTeller =
        isToldBySeveral && teller !== undefined && topic.stems.includes(stemOf(teller))
      const ofStory =
        meantByAll(meant.slice(first, last + 1)) +
        worthOfNaming * (inStory + WORTH_OF_OPENING * atOnce) +
        (isTeller ? WORTH_OF_TELLER : 0)
      const likenesses = own.map(
        (_, at) =>
          worthOfNaming * WORTH_OF_WORDS * said[first + at]! + toldAround(own, at) + ofStory,
      )
      const most = Math.max(...likenesses)
      const at = first + likenesses.indexOf(most)
      const worth = isOnlyTouchedIn(meant.slice(first, last + 1), at - first) ? TOUCHED : 1
      const likeness = placed(most * worth, place, length) + (liked[first] ?? 0)
      // Only of what touches a topic nobody can tell whether it is about that.
      const isAtEdge =
        !topic.near && (place === 0 || place === length - 1) && (greets || liked.length === 0)
      const { text, startMs, endMs } = sentences[at]!
      const around = { mediaId, startMs: sentences[first]!.startMs, endMs: sentences[last]!.endMs }
      const quote = quoteIn(text)
      const isSaid = said[at]! > MOST_OF_TOPIC * whole || topic.near?.isAlone === true
      // Beside the others of its story, only its own words tell which sentence is meant.
      const spoken = likenesses.map((own, each) => ({
        startMs: sentences[first + each]!.startMs,
        likeness: own - inStory + WORTH_IN_STORY * said[first + each]!,
      }))
      const about = { quote, likeness, isSaid, around, sentences: spoken, isAtEdge }
      return {
        passage: { mediaId, startMs, endMs, ...about },
        texts: sentences.slice(first, last + 1).map((each) => each.text),
        meant: sought ? likenessOfStory(sought.slice(first, last + 1)) : 0,
        isFirst: place === 0,
        isLast: place === length - 1,
      }
    })
  }

  return {
    telling,
    unsaid,
    wordings: telling ? [topic.phrase, telling] : [topic.phrase],
    passagesBy: ({ likenesses = [], likings = [], sought = [] } = {}) => {
      const found = videos.flatMap((video, place) =>
        storiesIn(video, place, likenesses[place], likings[place], sought[place]),
      )
      // How a story is liked, and where it is told, none of its words tell.
      const isMeant = sought.length > 0 && likings.length === 0 && !topic.near
      const passages = isMeant ? asMeant(topic.phrase, found) : found.map(({ passage }) => passage)
      const [likeliest, ...others] = passages
        .filter(({ likeness }) => likeness > 0)
        .toSorted((left, right) => right.likeness - left.likeness)
      if (!likeliest) return []
      const elsewhere = (others[0]?.likeness ?? 0) / likeliest.likeness
      const isSure = likeliest.likeness >= SURE.least && elsewhere <= SURE.mostElsewhere
      return [{ ...likeliest, isSure }, ...others]
    },
  }
}

/** The passages about a topic, where words alone leave no doubt which so many clips are to show. */
export function saidPassagesOf(
  videos: HeardVideo[],
  topic: AskedTopic,
  count: number,
): LikelyPassage[] | undefined {
  const passages = topicSearchIn(videos, topic).passagesBy()
  const [last, next] = [passages[count - 1], passages[count]]
  // A welcome names much that is told later, in other words.
  const isAtEdge = passages.slice(0, count).every((passage) => passage.isAtEdge)
  // What a story names late, in passing, another one may be about.
  const isLate = ({ startMs, sentences = [] }: LikelyPassage): boolean =>
    sentences.findIndex((sentence) => sentence.startMs === startMs) >= OPENING_SENTENCES
  const most = passages.slice(0, count).some(isLate) ? NEARLY_IN_PASSING : NEARLY
  const isClear = last?.isSaid && !isAtEdge && (next?.likeness ?? 0) <= most * last.likeness
  return isClear ? passages : undefined
}
