import { appealOf, quoteOf } from '@kavrix/speech/sentences'

import { isSmallWord, stemOf, wordsIn } from './english.ts'
import { lengthOf, type Passage } from './passages.ts'
import type { Sentence } from './sentences.ts'

/** What can be told of a passage from its words. */
export type Judgement = { score: number; label: string; why: string }

const PLAIN_SCORE = 58
const SCORE_OF_OPENING = 5
const SCORE_OF_REST = 3
const BEST_SCORE = 98
const MOST_TELLING = 5
const LONG_TITLE = 42
const FEWEST_TITLE_WORDS = 4
const WORTH_OF_TOPIC = 20
const WORTH_OF_BEGINNING = 1
const LEANS_ON_EARLIER = /^(?:and|or|but|so|who|which|that|because|then)\b/i

const plainQuoteOf = (text: string): string => quoteOf(text).replace(/[.,;:]$/, '')

const tellingWordsIn = (text: string): string[] =>
  wordsIn(text).filter((word) => !isSmallWord(word.toLowerCase()))

/** A title tells something: "All of it?" holds viewers, and says nothing. */
function titleWorthOf({ text, appeal, topical }: Sentence): number {
  const telling = tellingWordsIn(text).length
  const isCut = quoteOf(text) !== text
  const toldWorth = Math.min(MOST_TELLING, telling) - (isCut ? MOST_TELLING : 0)
  return WORTH_OF_TOPIC * topical.length + appeal + toldWorth
}

/** A long sentence gives only a part that stands alone, if it has one: it has to fit on a picture. */
function shortTitleOf({ text, topical }: Sentence): string {
  if (text.length <= LONG_TITLE) return plainQuoteOf(text)
  const worthOf = (part: string, place: number): number => {
    const said = new Set(wordsIn(part).map(stemOf))
    const held = topical.filter((stem) => said.has(stem)).length
    const telling = tellingWordsIn(part).length + appealOf(part)
    return WORTH_OF_TOPIC * held + telling + (place === 0 ? WORTH_OF_BEGINNING : 0)
  }
  const [best] = text
    .split(/[,;:] /)
    .map((part, place) => ({ part, worth: worthOf(part, place), place }))
    .filter(({ part, place }) => {
      const isAlone = place === 0 || !LEANS_ON_EARLIER.test(part)
      return isAlone && wordsIn(part).length >= FEWEST_TITLE_WORDS
    })
    .toSorted((left, right) => right.worth - left.worth)
  const title = plainQuoteOf((best?.part ?? text).replace(/^(?:and|but|so) /i, ''))
  return title.charAt(0).toUpperCase() + title.slice(1)
}

/** What is said, the strongest first. */
export const titlesOf = (sentences: Sentence[]): string[] =>
  sentences.toSorted((left, right) => titleWorthOf(right) - titleWorthOf(left)).map(shortTitleOf)

/** The strongest thing that is said, unless another passage is called that. */
export function titleOfPassage(passage: Passage, taken: Set<string>): string {
  const titles = titlesOf(passage)
  const title = titles.find((each) => !taken.has(each)) ?? `${titles[0]} (${taken.size + 1})`
  taken.add(title)
  return title
}

function whyOf(passage: Passage, title: string): string {
  const [opening] = passage
  const counting = passage.find(({ text }) => /\d/.test(text))
  const isQuestion = opening!.text.includes('?')
  if (!isQuestion && !counting) {
    const seconds = Math.round(lengthOf(passage) / 1_000)
    return `${passage.length} whole ${passage.length === 1 ? 'sentence' : 'sentences'} in ${seconds} seconds.`
  }
  const facts = [
    ...(isQuestion ? ['opens with a question'] : []),
    ...(counting ? ['has a number'] : []),
  ]
  const quote = plainQuoteOf((counting ?? opening!).text)
  return `It ${facts.join(' and ')}${quote === title ? '' : `: “${quote}”`}.`
}

const labelOf = (passage: Passage): string => {
  if (passage[0]!.text.includes('?')) return 'Question'
  return passage.some(({ text }) => /\d/.test(text)) ? 'Number' : 'Statement'
}

export function judgementOf(passage: Passage, title: string): Judgement {
  const [opening, ...rest] = passage
  const bestOfRest = Math.max(0, ...rest.map(({ appeal }) => appeal))
  const score = PLAIN_SCORE + SCORE_OF_OPENING * opening!.appeal + SCORE_OF_REST * bestOfRest
  return { score: Math.min(BEST_SCORE, score), label: labelOf(passage), why: whyOf(passage, title) }
}
