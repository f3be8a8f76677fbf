import { appealOf } from '@kavrix/speech/sentences'

import { isSmallWord, stemOf, wordsIn } from '../english/words.ts'
import type { Passage } from './passages.ts'
import { openingOf, phrasesIn } from './phrases.ts'
import type { Sentence } from './sentences.ts'

const MOST_TELLING = 5
const LONG_TITLE = 42
const COST_OF_LENGTH = 4
const WORTH_OF_TOPIC = 20
/** What follows often speaks of "it" and "them". */
const WORTH_OF_BEGINNING = 2
const LINK = /^(?:and|but|so) /i

const tellingWordsIn = (text: string): string[] =>
  wordsIn(text).filter((word) => !isSmallWord(word.toLowerCase()))

/** A title tells something: "All of it?" holds viewers, and says nothing. */
function titleWorthOf({ text, appeal, topical, isLeaning }: Sentence): number {
  const telling = tellingWordsIn(text).length
  const isCut = phrasesIn(text).length === 0
  const toldWorth = Math.min(MOST_TELLING, telling) - (isCut || isLeaning ? MOST_TELLING : 0)
  return WORTH_OF_TOPIC * topical.length + appeal + toldWorth
}

/** The sentence, or what of it fits on a picture and still reads as a whole. */
export function titleOf({ text: said, topical }: Sentence): string {
  const text = said.replace(LINK, '')
  const worthOf = (phrase: string): number => {
    const stems = new Set(wordsIn(phrase).map(stemOf))
    const held = topical.filter((stem) => stems.has(stem)).length
    const telling = tellingWordsIn(phrase).length + appealOf(phrase)
    const beginning = text.startsWith(phrase) ? WORTH_OF_BEGINNING : 0
    const length = phrase.length > LONG_TITLE ? COST_OF_LENGTH : 0
    return WORTH_OF_TOPIC * held + telling + beginning - length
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
  const worthOf = (sentence: Sentence): number =>
    titleWorthOf(sentence) - (others.has(sentence) ? MOST_TELLING : 0)
  return sentences.toSorted((left, right) => worthOf(right) - worthOf(left)).map(titleOf)
}

/** The strongest thing that is said, unless another passage is called that. */
export function titleOfPassage(passage: Passage, taken: Set<string>): string {
  const titles = titlesOf(passage)
  const title = titles.find((each) => !taken.has(each)) ?? `${titles[0]} (${taken.size + 1})`
  taken.add(title)
  return title
}
