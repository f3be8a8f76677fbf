import { quoteOf } from '@kavrix/speech/sentences'

import { type HeardVideo, wordsIn } from '../media/heard-video.ts'
import type { AskedTopic } from '../requests/index.ts'
import type { Part } from './film.ts'
import { spokenSentencesOf } from './sentences.ts'
import { storiesOf } from './stories.ts'
import { tellingWordsIn } from './telling-words.ts'

/** A sentence that is probably about a topic. */
export type LikelyPassage = Part & {
  quote: string
  /** Below 1, it hardly has to do with the topic. */
  likeness: number
  /** Most of what tells the topic apart is said there, and not only meant. */
  isSaid?: boolean
  /** So much more of the topic is told there than anywhere else that there is no doubt about it. */
  isSure?: boolean
  /** The sentence with those that mostly belong to it. */
  around: Part
  /** It is the film's welcome or goodbye, which touches all that the film is about. */
  isAtEdge?: boolean
}

export type TopicSearch = {
  /** What tells the topic apart in these videos, and nobody says. */
  unsaid: string
  /** The topic as it was asked for, and as it is told apart: "dating", of "dating in Japan". */
  wordings: string[]
  /**
   * All passages, the likeliest first: by what each sentence of each video says of the topic, and
   * how alike their meanings are, where that is known.
   */
  passagesBy: (likenesses?: number[][]) => LikelyPassage[]
}

/** How much the sentences around one tell what it is about, by how far away they are. */
const SHARES_OF_STORY = [0.6, 0.2, 0.1, 0.05]
/** A word that is said tells more than any likeness. */
const WORTH_OF_WORDS = 3
const SHARE_OF_OPENING = 0.3
const MOST_OF_TOPIC = 1 / 2
/** The likeliest passage is surely meant with so much likeness, and with so little of it elsewhere. */
const SURE = { least: 3.5, mostElsewhere: 0.5 }
/** A place that says nearly as much of a topic as another one may be what is meant. */
const NEARLY = 0.7

/** A story that names a topic once may only touch it: what is said and meant around counts, too. */
const toldAround = (told: number[], at: number): number =>
  told.reduce((sum, each, place) => sum + (SHARES_OF_STORY[Math.abs(place - at)] ?? 0) * each, 0)

/** What a story is about is meant by all of it, and most of all as it begins. */
const meantByAll = ([opening = 0, ...others]: number[]): number =>
  others.reduce((sum, each) => sum + each, opening) / (others.length + 1) +
  SHARE_OF_OPENING * opening

export function topicSearchIn(videos: HeardVideo[], topic: AskedTopic): TopicSearch {
  const { telling, unsaid, said, whole } = tellingWordsIn(videos.map(wordsIn)).saidOf(topic)

  const passagesIn = (video: HeardVideo, said: number[], meant: number[] = []): LikelyPassage[] => {
    const { mediaId } = video.source
    const sentences = said.length > 0 ? spokenSentencesOf(wordsIn(video)) : []
    const told = said.map((weight, at) => weight + (meant[at] ?? 0))
    return storiesOf(sentences).map(({ first, last }, place, { length }) => {
      const own = told.slice(first, last + 1)
      const ofStory = meantByAll(meant.slice(first, last + 1))
      const likenesses = own.map(
        (_, at) => WORTH_OF_WORDS * said[first + at]! + toldAround(own, at) + ofStory,
      )
      const likeness = Math.max(...likenesses)
      const at = first + likenesses.indexOf(likeness)
      const isAtEdge = place === 0 || place === length - 1
      const { text, startMs, endMs } = sentences[at]!
      const around = { mediaId, startMs: sentences[first]!.startMs, endMs: sentences[last]!.endMs }
      const quote = quoteOf(text).replace(/[.,;]$/, '')
      const isSaid = said[at]! > MOST_OF_TOPIC * whole
      return { mediaId, startMs, endMs, quote, likeness, isSaid, around, isAtEdge }
    })
  }

  return {
    unsaid,
    wordings: telling ? [topic.phrase, telling] : [topic.phrase],
    passagesBy: (likenesses = []) => {
      const [likeliest, ...others] = videos
        .flatMap((video, place) => passagesIn(video, said[place]!, likenesses[place]))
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
  const isClear = last?.isSaid && (next?.likeness ?? 0) <= NEARLY * last.likeness
  return isClear ? passages : undefined
}
