import { appealOf } from '@kavrix/speech/sentences'

import { stemOf, tellingStemsIn, wordsIn } from '../english/words.ts'
import { plain } from './clause-words.ts'
import type { Passage } from './passages.ts'
import { openingOf, phrasesIn } from './phrases.ts'
import type { Sentence } from './sentences.ts'

const MOST_TELLING = 5
const LONG_TITLE = 42
const COST_OF_LENGTH = 4
const WORTH_OF_TOPIC = 20
/** What follows often speaks of "it" and "them". */
const WORTH_OF_BEGINNING = 2
/** Of lines that were heard more unsurely, four of five hold a wrong word. */
const MOST_DOUBT = 1.5
/** Nobody wants a wrong word in their picture, unless nothing else there tells anything. */
const COST_OF_DOUBT = 10
const LINK = /^(?:and|but|so) /i

/** A title tells something: "All of it?" holds viewers, and says nothing. */
function titleWorthOf(title: string, sentence: Sentence): number {
  const { text, interest, topical, isLeaning } = sentence
  const telling = tellingStemsIn(text).length
  const isCut = phrasesIn(text).length === 0
  const toldWorth = Math.min(MOST_TELLING, telling) - (isCut || isLeaning ? MOST_TELLING : 0)
  return worthOfTopic(title, topical.length, sentence) + appealOf(text) + interest + toldWorth
}

/** What it counts for a line that it holds so much of the topic, where its words are to be trusted. */
function worthOfTopic(line: string, held: number, { doubts }: Sentence): number {
  const doubt = line.split(' ').reduce((sum, word) => sum + (doubts.get(plain(word)) ?? 0), 0)
  return doubt > MOST_DOUBT ? -COST_OF_DOUBT : WORTH_OF_TOPIC * held
}

/** The sentence, or what of it fits on a picture and still reads as a whole. */
export function titleOf(sentence: Sentence): string {
  const { text: said, topical } = sentence
  const text = said.replace(LINK, '')
  const worthOf = (phrase: string): number => {
    const stems = new Set(wordsIn(phrase).map(stemOf))
    const held = topical.filter((stem) => stems.has(stem)).length
    const telling = tellingStemsIn(phrase).length + appealOf(phrase)
    const beginning = text.startsWith(phrase) ? WORTH_OF_BEGINNING : 0
    const length = phrase.length > LONG_TITLE ? COST_OF_LENGTH : 0
    return worthOfTopic(phrase, held, sentence) + telling + beginning - length
  }
  const phrases = text.length <= LONG_TITLE ? [text] : phrasesIn(text)
  const [best = openingOf(text)] = phrases.toSorted((left, right) => worthOf(right) - worthOf(left))
  const title = best.replace(/[.,;:]$/, '')
  return title.charAt(0).toUpperCase() + title.slice(1)
}

/** What is said, the strongest first. Whoever opens with a question promises no later one instead. */
export function titlesOf(sentences: Sentence[]): string[] {
  const isAsked = (sentence?: Sentence) => sentence?.text.endsWith('?') === true
  const [opening, ...later] = sentences
  const others = new Set(isAsked(opening) ? later.filter(isAsked) : [])
  return sentences
    .map((sentence) => {
      const title = titleOf(sentence)
      const cost = others.has(sentence) ? MOST_TELLING : 0
      return { title, worth: titleWorthOf(title, sentence) - cost }
    })
    .toSorted((left, right) => right.worth - left.worth)
    .map(({ title }) => title)
}

/** The strongest thing that is said, unless another passage is called that. */
export function titleOfPassage(passage: Passage, taken: Set<string>): string {
  const titles = titlesOf(passage)
  const title = titles.find((each) => !taken.has(each)) ?? `${titles[0]} (${taken.size + 1})`
  taken.add(title)
  return title
}
