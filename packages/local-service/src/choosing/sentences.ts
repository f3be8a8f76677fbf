import { interestOf } from '@kavrix/meaning'
import { sentencesOf, sentenceTextOf } from '@kavrix/speech/sentences'

import { stemOf, wordsIn } from '../english/words.ts'
import { isStemSaid } from '../film-names/film-words.ts'
import type { SpokenWord } from '../media/speech.ts'
import type { AskedTopic } from '../requests/index.ts'
import { foundOnce } from '../requests/kept.ts'
import { plain } from './clause-words.ts'
import { leansOnEarlier } from './leaning.ts'
import { openingsIn, type Told } from './stories.ts'

export type Sentence = Told & {
  /** The logarithm of the odds that viewers stay for its story. */
  interest: number
  /** What it holds of the topic that was asked for. */
  topical: string[]
  /** Why it has no place in a clip: it is unwanted, or was shown before. */
  barred?: 'unwanted' | 'taken'
  /** How surely a story begins with it, and ends with it: 0 where one goes on. */
  opening: number
  closing: number
  isLast: boolean
  /** It says little without what came before it, and that may be cut out. */
  isLeaning: boolean
  /** How unsurely each word was heard: the logarithm of its sureness, negated. */
  doubts: ReadonlyMap<string, number>
}

/** What of a video has no place in a clip: what is said of something, and what others show. */
type Barred = { without?: AskedTopic; taken?: { startMs: number; endMs: number }[] }

/** What is said in a video, with all of it that no clip may hold. */
export type Speech = Barred & { words: SpokenWord[]; durationMs: number }

/** After a silence of this length nobody takes the next word for the same sentence. */
const SENTENCE_BREAK_MS = 2_000
/** Whoever goes on for longer was heard without the ends of their sentences. */
const LONGEST_SENTENCE_MS = 60_000

export const wordsWithin = (
  words: SpokenWord[],
  { startMs, endMs }: { startMs: number; endMs: number },
): SpokenWord[] => words.filter(({ start, end }) => start >= startMs && end <= endMs)

function brokenAtSilences(words: SpokenWord[]): SpokenWord[][] {
  const parts: SpokenWord[][] = []
  for (const word of words) {
    const last = parts.at(-1)?.at(-1)
    if (last && word.start - last.end < SENTENCE_BREAK_MS) parts.at(-1)!.push(word)
    else parts.push([word])
  }
  return parts
}

/** Parts it at the longest pause around its middle until each part can be one sentence. */
function partedAtPauses(words: SpokenWord[]): SpokenWord[][] {
  const isLong = words.at(-1)!.end - words[0]!.start > LONGEST_SENTENCE_MS
  if (!isLong || words.length < 4) return [words]
  const pauseBefore = (at: number): number => words[at]!.start - words[at - 1]!.end
  let longest = Math.floor(words.length / 2)
  for (let at = Math.ceil(words.length / 4); at <= (words.length * 3) / 4; at++) {
    if (pauseBefore(at) > pauseBefore(longest)) longest = at
  }
  return [words.slice(0, longest), words.slice(longest)].flatMap(partedAtPauses)
}

const isOfAsker = (words: SpokenWord[] = []): boolean =>
  words.filter((word) => word.isOfAsker).length > words.length / 2

/** What of a topic is said; its details are nothing without it. */
function heldOf({ stems, details = [] }: AskedTopic, spoken: Spoken): string[] {
  const said = stemsOf(spoken)
  const isHeld = (stem: string): boolean => isStemSaid(stem, said, spoken.film)
  const held = stems.filter(isHeld)
  return held.length > 0 ? [...held, ...details.filter(isHeld)] : held
}

/** A sentence, whatever somebody looks for, with the stems of its words once they are needed. */
type Spoken = Omit<Sentence, 'topical' | 'barred'> & {
  film?: string
  question?: string
  stems?: ReadonlySet<string>
}

/** Whoever answers speaks of what was asked for so many sentences, whether they name it or not. */
const ANSWER = 3

const questionOf = (sentences: SpokenWord[][], place: number): string | undefined =>
  sentences
    .slice(Math.max(0, place + 1 - ANSWER), place + 1)
    .findLast(([word]) => word!.question !== undefined)?.[0]!.question

const SURE = 0.98
const LEAST_SURENESS = 0.01

const doubtsOf = (words: SpokenWord[]): Sentence['doubts'] =>
  new Map(
    words
      .filter(({ sureness = 1 }) => sureness < SURE)
      .map(({ text, sureness }) => [plain(text), -Math.log(Math.max(LEAST_SURENESS, sureness!))]),
  )

function spokenIn(words: SpokenWord[]): Spoken[] {
  const sentences = brokenAtSilences(words).flatMap(sentencesOf).flatMap(partedAtPauses)
  const isOfAnswers = words.some(({ question }) => question !== undefined)
  const told = sentences.map((spoken) => ({
    text: sentenceTextOf(spoken),
    startMs: spoken[0]!.start,
    endMs: spoken.at(-1)!.end,
    isOfAsker: isOfAsker(spoken),
    isAnswer: spoken[0]!.question !== undefined,
  }))
  const openings = openingsIn(told)
  return told.map((sentence, index) => {
    const { text, isAnswer } = sentence
    return {
      ...sentence,
      opening: openings[index]!,
      closing: openings[index + 1]!,
      isLast: index === told.length - 1,
      isLeaning: isOfAnswers && leansOnEarlier(text, isAnswer),
      film: sentences[index]![0]!.film,
      question: questionOf(sentences, index),
      interest: interestOf(text),
      doubts: doubtsOf(sentences[index]!),
    }
  })
}

/** Each clip of a plan is looked for among the same words, which may be those of hours. */
const knownSentencesOf = foundOnce(spokenIn)

const stemsOf = (spoken: Spoken): ReadonlySet<string> =>
  (spoken.stems ??= new Set(wordsIn(`${spoken.question ?? ''} ${spoken.text}`).map(stemOf)))

export function spokenSentencesOf(
  words: SpokenWord[],
  topic?: AskedTopic,
  { without, taken = [] }: Barred = {},
): Sentence[] {
  return knownSentencesOf(words).map((spoken) => {
    const { stems: _stems, film: _film, question: _question, ...sentence } = spoken
    const { startMs, endMs } = sentence
    const isUnwanted = without !== undefined && heldOf(without, spoken).length > 0
    const isTaken = taken.some((range) => range.startMs < endMs && range.endMs > startMs)
    return {
      ...sentence,
      topical: topic ? heldOf(topic, spoken) : [],
      barred: isUnwanted ? 'unwanted' : isTaken ? 'taken' : undefined,
    }
  })
}

export const sentencesIn = ({ words, ...barred }: Speech, topic?: AskedTopic): Sentence[] =>
  spokenSentencesOf(words, topic, barred)
