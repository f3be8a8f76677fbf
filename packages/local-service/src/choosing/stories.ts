import { openingsOf } from '@kavrix/meaning'

/** As much of a sentence as tells where stories begin. */
export type Told = {
  text: string
  startMs: number
  endMs: number
  /** Said by the one who asks, where two voices can be told apart. */
  isOfAsker: boolean
  /** It begins an answer of which the question is cut out. */
  isAnswer: boolean
}

/** How much a pause tells that is longer than the teller's usual one, and how much at most. */
const WORTH_OF_PAUSE = 3
const MOST_OF_PAUSE = 6
/** Words are heard a little longer or shorter than they are. */
const BLURRED_MS = 100
/** Who asks next mostly asks something else, and who answers goes on for a while. */
const WORTH_OF_QUESTION = 2
const LONGEST_ANSWER = 10
/** "Wonderful!" and "And did they?" keep a story going. */
const FEWEST_ASKED = 4
const LONGEST_GOODBYE = 2
/** The stories of a talk are mostly alike in length. Before any is found, it counts as so many of these. */
const USUAL_STORY = { lengthMs: 20_000, count: 4 }
const ROUNDS = 3
const COST_OF_LENGTH = 3
const MOST_OF_LENGTH = 3
const WORTH_OF_STORY = 1
const MOST_SENTENCES = 60

/** Whole films begin with a welcome and end with a goodbye. */
const EDGE_OF_FILM = 1 / 2

const wordCountOf = ({ text }: Told): number => text.split(' ').length

export const isAsking = (sentence?: Told): boolean =>
  sentence?.isOfAsker === true && wordCountOf(sentence) >= FEWEST_ASKED

/** Of each sentence, the logarithm of the odds that another story begins with it. */
function oddsOf(sentences: Told[]): number[] {
  const openings = openingsOf(sentences.map(({ text }) => text))
  const pauses = sentences.map(
    ({ startMs }, at) => startMs - (sentences[at - 1]?.endMs ?? startMs) + BLURRED_MS,
  )
  const usual = pauses.toSorted((left, right) => left - right)[Math.floor(pauses.length / 2)]!
  let askedAt = -Infinity
  return sentences.map((sentence, at) => {
    if (at === sentences.length - 1 && wordCountOf(sentence) <= LONGEST_GOODBYE)
      return MOST_OF_PAUSE
    const pause = Math.min(MOST_OF_PAUSE, WORTH_OF_PAUSE * Math.log(pauses[at]! / usual))
    if (sentence.isAnswer || (isAsking(sentence) && !isAsking(sentences[at - 1]))) {
      askedAt = at
      // In lively talk nobody leaves a pause before a question, and answers begin in their own ways.
      const told = sentence.isAnswer ? WORTH_OF_QUESTION : openings[at]!
      return told + Math.max(0, pause) + WORTH_OF_QUESTION
    }
    return openings[at]! + pause - (at - askedAt < LONGEST_ANSWER ? WORTH_OF_QUESTION : 0)
  })
}

/** The first sentences of the stories that a talk is best parted into, where they last about so long. */
function firstsIn(sentences: Told[], odds: number[], usualMs: number): number[] {
  // The best way to part all up to a sentence, and where its last story begins.
  const ways = [{ worth: 0, first: 0 }]
  for (const [last, { endMs }] of sentences.entries()) {
    let best = { worth: -Infinity, first: last }
    for (let first = last; first >= 0 && last - first < MOST_SENTENCES; first--) {
      const length = Math.log((endMs - sentences[first]!.startMs + 1) / usualMs)
      const unusual = Math.min(MOST_OF_LENGTH, COST_OF_LENGTH * length ** 2)
      const worth = ways[first]!.worth + odds[first]! + WORTH_OF_STORY - unusual
      if (worth > best.worth) best = { worth, first }
    }
    ways.push(best)
  }
  const firsts: number[] = []
  for (let next = sentences.length; next > 0; next = firsts[0]!) firsts.unshift(ways[next]!.first)
  return firsts
}

function usualMsOf(sentences: Told[], firsts: number[]): number {
  const { lengthMs, count } = USUAL_STORY
  const known = count * Math.log(lengthMs)
  const sum = firsts.reduce((total, first, place) => {
    const last = (firsts[place + 1] ?? sentences.length) - 1
    return total + Math.log(sentences[last]!.endMs - sentences[first]!.startMs + 1)
  }, known)
  return Math.exp(sum / (firsts.length + count))
}

/**
 * How surely a story begins with each sentence, and behind the last one, from 0 where one goes on to
 * 1. Every choice of a clip goes by these.
 */
export function openingsIn(sentences: Told[]): number[] {
  const odds = oddsOf(sentences)
  let firsts: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    firsts = firstsIn(sentences, odds, usualMsOf(sentences, firsts))
  }
  const openings = [...sentences.map(() => 0), EDGE_OF_FILM]
  for (const first of firsts) {
    openings[first] = first === 0 ? EDGE_OF_FILM : 1 / (1 + Math.exp(-odds[first]!))
  }
  return openings
}

/** The places of the first and the last sentence of each story. */
export function storiesOf(sentences: { opening: number }[]): { first: number; last: number }[] {
  const firsts = sentences.flatMap(({ opening }, at) => (opening > 0 ? at : []))
  return firsts.map((first, place) => ({
    first,
    last: (firsts[place + 1] ?? sentences.length) - 1,
  }))
}
