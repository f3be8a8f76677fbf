import type { Stretch } from './film.ts'
import { type Sentence, sentencesIn, type Speech } from './sentences.ts'
import { rangeOf } from './spoken-moments.ts'

/** What lasts longer behind a question is the talk that it has opened. */
const LONGEST_ANSWER = 1 / 2
/** A film with more questions and answers is an interview. */
const MOST_OF_FILM = 0.85
/** "Any questions?", "We have ten minutes for questions." */
const INVITATION =
  /\b(?:any|some|more|first|your|take|taking|to|for|have|with) (?:\p{L}+ )?questions?\b|^(?:so |ok(?:ay)?,? )?questions\?$/iu
const LONGEST_INVITATION = 20

const isInvitation = ({ text, isOfAsker }: Sentence): boolean =>
  !isOfAsker && INVITATION.test(text) && text.split(' ').length <= LONGEST_INVITATION

const lengthOf = (sentences: Sentence[]): number =>
  sentences.reduce((sum, { startMs, endMs }) => sum + endMs - startMs, 0)

/** Where somebody begins to ask: who only welcomes a guest does not. */
function questionsIn(sentences: Sentence[]): number[] {
  const isAsked = (at: number): boolean => sentences[at]?.isOfAsker ?? false
  return [...sentences.keys()].filter((first) => {
    if (!isAsked(first) || isAsked(first - 1)) return false
    let next = first
    while (isAsked(next) && !sentences[next]!.text.endsWith('?')) next++
    return isAsked(next)
  })
}

/** Each question with its answer, and with what invites it. */
function exchangesIn(sentences: Sentence[]): Sentence[] {
  const questions = questionsIn(sentences)
  return questions.flatMap((first, place) => {
    const exchange = sentences.slice(first, questions[place + 1])
    if (lengthOf(exchange) > lengthOf(sentences) * LONGEST_ANSWER) return []
    return [...sentences.slice(Math.max(0, first - 1), first).filter(isInvitation), ...exchange]
  })
}

/** Where only one voice is heard, all that follows its invitation. */
function invitedIn(sentences: Sentence[]): Sentence[] {
  const middle = sentences.length / 2
  const first = sentences.findIndex((each, at) => at >= middle && isInvitation(each))
  return first === -1 || first === sentences.length - 1 ? [] : sentences.slice(first)
}

/**
 * What an audience asks, with the answers; nothing where that is no part of its own, as in an
 * interview.
 */
export function questionRoundIn(speech: Speech): Stretch[] {
  const sentences = sentencesIn(speech)
  const exchanges = exchangesIn(sentences)
  const round = new Set(exchanges.length > 0 ? exchanges : invitedIn(sentences))
  if (lengthOf([...round]) > lengthOf(sentences) * MOST_OF_FILM) return []
  const parts: Sentence[][] = []
  for (const [at, sentence] of sentences.entries()) {
    if (!round.has(sentence)) continue
    if (round.has(sentences[at - 1]!)) parts.at(-1)!.push(sentence)
    else parts.push([sentence])
  }
  return parts.map((part) => {
    const { startMs, endMs } = rangeOf(part, speech)
    // The applause behind the last answer belongs to it.
    return { startMs, endMs: part.at(-1) === sentences.at(-1) ? speech.durationMs : endMs }
  })
}
