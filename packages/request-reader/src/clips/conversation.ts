import { joined, type Sequence } from '../layers.ts'
import { knownNetwork } from '../messages/network.ts'
import type { Present } from '../messages/present.ts'
import { readOnce } from '../read-once.ts'
import { tokensIn } from '../tokens.ts'
import { figuresIn } from './figures.ts'
import { networkOf, type NetworkName } from './network.ts'
import { type Phrase, type Phrases, phrasesIn } from './phrases.ts'

/** It has learnt from no more words of a message, of one before it, and from no more of these. */
const [MOST_WORDS, MOST_WORDS_BEFORE, MOST_BEFORE] = [90, 50, 2]
const MOST_KEPT = 50
/** Behind each message but the last one */
const PARTING = '|'

/** A message behind those before it, word by word */
export type Conversation = {
  words: string[]
  heard: Sequence
  /** So many words were written before. */
  before: number
  /** What the message does, and the figures in it */
  acts: Float32Array
  phrases: Phrases
}

const wordsIn = (text: string, most: number): string[] => {
  const words = tokensIn(text).map((token) => token.text)
  return words.length > 0 ? words.slice(0, most) : ['.']
}

/** Both networks start from what the reader makes of the words. */
const readBeside = readOnce(MOST_KEPT, (words: string[], clips: number) => {
  const present: Present =
    clips > 0 ? { state: 'made', form: 'clips', count: clips, seconds: 28 } : { state: 'none' }
  return knownNetwork()(words, present)
})

const readWords = readOnce(MOST_KEPT, (name: NetworkName, words: string[], clips: number) => {
  const { states, likelihoods } = readBeside(words, clips)
  const { acts, marks } = likelihoods
  const marked = states.map((state, at) => joined(state, Float32Array.from(marks[at]!)))
  return {
    heard: networkOf(name).heard(marked),
    parting: networkOf(name).heard([new Float32Array(marked[0]!.length)]),
    acts: Float32Array.from([...acts, ...figuresIn(words, marks)]),
    phrases: phrasesIn(words, marks),
  }
})

const movedBy = (phrases: Phrase[], words: number): Phrase[] =>
  phrases.map(({ first, behind, text }) => ({
    first: first + words,
    behind: behind + words,
    text,
  }))

/** What the reader makes of a message that is written when so many clips are there. */
export function conversationOf(
  name: NetworkName,
  text: string,
  before: string[],
  clips: number,
): Conversation {
  const earlier = before.slice(-MOST_BEFORE).map((each) => wordsIn(each, MOST_WORDS_BEFORE))
  const ofMessage = wordsIn(text, MOST_WORDS)
  const heard: Sequence = []
  const phrases: Phrases = { marked: [], clauses: [] }
  const add = (read: ReturnType<typeof readWords>): void => {
    phrases.marked.push(...movedBy(read.phrases.marked, heard.length))
    phrases.clauses.push(...movedBy(read.phrases.clauses, heard.length))
    heard.push(...read.heard)
  }
  for (const words of earlier) {
    const read = readWords(name, words, clips)
    add(read)
    heard.push(...read.parting)
  }
  const [wordsBefore, read] = [heard.length, readWords(name, ofMessage, clips)]
  add(read)
  return {
    words: [...earlier.flatMap((words) => [...words, PARTING]), ...ofMessage],
    heard,
    before: wordsBefore,
    acts: read.acts,
    phrases,
  }
}

/** All that is to be looked for in a film, so that it is known what a message speaks of */
export function phrasesOf(text: string, before: string[], clips: number): string[] {
  const { marked, clauses } = conversationOf('clips', text, before, clips).phrases
  return [...new Set([...marked, ...clauses].map((phrase) => phrase.text))]
}
