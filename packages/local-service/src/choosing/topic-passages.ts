import { quoteOf } from '@kavrix/speech/sentences'

import { type HeardVideo, wordsIn } from '../media/heard-video.ts'
import type { AskedTopic } from '../requests/index.ts'
import type { Part } from './film.ts'
import { STORY_PAUSE_MS } from './passages.ts'
import { type Sentence, spokenSentencesOf } from './sentences.ts'
import { LEAST_APART, tellingWordsIn } from './telling-words.ts'

/** A sentence that is probably about a topic. */
export type LikelyPassage = Part & {
  quote: string
  /** Below 1, it hardly has to do with the topic. */
  likeness: number
  /** Most of what tells the topic apart is said there, and not only meant. */
  isSaid?: boolean
  /** The sentence with those that mostly belong to it. */
  around: Part
}

export type TopicSearch = {
  /** What tells the topic apart in these videos: "dating", of "dating in Japan". */
  telling: string
  /** What of that nobody says. */
  unsaid: string
  /** The topic as it was asked for, and as it is told apart. */
  wordings: string[]
  /**
   * All passages, the likeliest first: by what each sentence of each video says of the topic, and
   * how alike their meanings are, where that is known.
   */
  passagesBy: (likenesses?: number[][]) => LikelyPassage[]
}

const SENTENCES_BESIDE = 3
/** How much the sentences around one tell what it is about, by how far away they are. */
const SHARES_OF_STORY = [1, 0.5, 0.3, 0.1]
/** A word that is said tells more than any likeness. */
const WORTH_OF_WORDS = 3
const MOST_OF_TOPIC = 1 / 2
/** A place that says nearly as much of a topic as another one may be what is meant. */
const NEARLY = 0.7

/** The places of the best sentences, of which mostly none tells the story of another. */
function bestOf(likenesses: number[]): number[] {
  const apart: number[] = []
  const places = [...likenesses.keys()]
  for (const at of places.toSorted((left, right) => likenesses[right]! - likenesses[left]!)) {
    if (apart.every((other) => Math.abs(other - at) >= LEAST_APART)) apart.push(at)
  }
  return apart
}

/** How far a story goes on from one of its sentences: whoever begins another one takes a breath. */
function storyEndOf(sentences: Sentence[], at: number, step: 1 | -1): number {
  let end = at
  const breathMs = (place: number): number => {
    const { silence } = sentences[place]!
    return step > 0 ? silence.afterMs : silence.beforeMs
  }
  while (Math.abs(end - at) < SENTENCES_BESIDE && breathMs(end) < STORY_PAUSE_MS) end += step
  return end
}

/** A story that names a topic once may only touch it: what is said and meant around counts, too. */
function toldAround(sentences: Sentence[], told: number[], at: number): number {
  const [first, last] = [storyEndOf(sentences, at, -1), storyEndOf(sentences, at, 1)]
  let [sum, shares] = [0, 0]
  for (let place = first; place <= last; place++) {
    const share = SHARES_OF_STORY[Math.abs(place - at)]!
    sum += share * told[place]!
    shares += share
  }
  return sum / shares
}

export function topicSearchIn(videos: HeardVideo[], topic: AskedTopic): TopicSearch {
  const { telling, unsaid, said, whole } = tellingWordsIn(videos.map(wordsIn)).saidOf(topic)

  const passagesIn = (video: HeardVideo, said: number[], meant: number[] = []): LikelyPassage[] => {
    const { mediaId } = video.source
    const sentences = spokenSentencesOf(wordsIn(video))
    const told = said.map((weight, at) => weight + (meant[at] ?? 0))
    const likenesses = said.map(
      (weight, at) => WORTH_OF_WORDS * weight + toldAround(sentences, told, at),
    )
    return bestOf(likenesses).map((at) => {
      const { text, startMs, endMs } = sentences[at]!
      const [from, to] = [
        sentences[storyEndOf(sentences, at, -1)]!,
        sentences[storyEndOf(sentences, at, 1)]!,
      ]
      const around = { mediaId, startMs: from.startMs, endMs: to.endMs }
      const quote = quoteOf(text).replace(/[.,;]$/, '')
      const isSaid = said[at]! > MOST_OF_TOPIC * whole
      return { mediaId, startMs, endMs, quote, likeness: likenesses[at]!, isSaid, around }
    })
  }

  return {
    telling,
    unsaid,
    wordings: [topic.phrase, telling],
    passagesBy: (likenesses = []) =>
      videos
        .flatMap((video, place) => passagesIn(video, said[place]!, likenesses[place]))
        .filter(({ likeness }) => likeness > 0)
        .toSorted((left, right) => right.likeness - left.likeness),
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
