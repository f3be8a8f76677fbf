import type { AskedTopic, ClipLength } from '../requests/index.ts'
import { bestPassageAround, bestPassagesOf, lengthOf, type Passage } from './passages.ts'
import { type Sentence, spokenSentencesOf } from './sentences.ts'
import { momentOf, type Speech, type SpokenMoment } from './spoken-moments.ts'

type Stretch = { startMs: number; endMs: number }

const middleOf = ({ startMs, endMs }: Stretch): number => (startMs + endMs) / 2

/** The places of the first and the last sentence that lie in it, or the one that it lies in. */
function placesIn(sentences: Sentence[], { startMs, endMs }: Stretch) {
  const isInside = (each: Sentence): boolean => {
    const middle = middleOf(each)
    return middle >= startMs && middle < endMs
  }
  const [first, last] = [sentences.findIndex(isInside), sentences.findLastIndex(isInside)]
  return first === -1 ? undefined : { first, last }
}

/** All that is said in a stretch, to whole sentences; nothing where nobody speaks. */
export function spokenMomentIn(speech: Speech, stretch: Stretch): SpokenMoment | undefined {
  const sentences = spokenSentencesOf(speech.words)
  const places = placesIn(sentences, stretch)
  return places && momentOf(sentences.slice(places.first, places.last + 1), speech)
}

/** "About 50 seconds" wants more of a story of 40, and "up to 50 seconds" does not. */
function isAsWanted(lengthMs: number, { leastMs, bestMs, mostMs }: ClipLength): boolean {
  const isAbout = mostMs < bestMs * 1.2
  return lengthMs <= mostMs && lengthMs >= (isAbout ? bestMs * 0.88 : leastMs)
}

function passageOf(sentences: Sentence[], story: Passage, wanted: ClipLength): Passage {
  const lengthMs = lengthOf(story)
  if (isAsWanted(lengthMs, wanted)) return story
  if (lengthMs > wanted.mostMs) return bestPassagesOf(story, 1, wanted)[0] ?? story.slice(0, 1)
  const first = sentences.indexOf(story[0]!)
  return bestPassageAround(sentences, { first, last: first + story.length - 1 }, wanted)
}

/** The same story in another length, which begins or ends elsewhere. */
export function sameStoryOf(
  speech: Speech,
  stretch: Stretch,
  wanted: ClipLength,
  topic?: AskedTopic,
): SpokenMoment | undefined {
  const sentences = spokenSentencesOf(speech.words, topic)
  const places = placesIn(sentences, stretch)
  if (!places) return undefined
  const story = sentences.slice(places.first, places.last + 1)
  return momentOf(passageOf(sentences, story, wanted), speech)
}
