import { titlesWithin } from '@kavrix/request-reader'

import { stemOf, wordsIn } from '../english/words.ts'
import { plain } from './clause-words.ts'
import type { Passage } from './passages.ts'
import type { Sentence } from './sentences.ts'

/** What it counts that a title holds a word of what somebody has asked for */
const WORTH_OF_TOPIC = 2
/** Of lines that were heard more unsurely, four of five hold a wrong word. */
const MOST_DOUBT = 1.5
/** Nobody wants a wrong word in their picture, unless nothing else there tells anything. */
const COST_OF_DOUBT = 10

const LINK = /^(?:and|but|so) /i

function worthIn({ topical, doubts }: Sentence, text: string): number {
  const stems = new Set(wordsIn(text).map(stemOf))
  const held = topical.filter((stem) => stems.has(stem)).length
  const doubt = text.split(' ').reduce((sum, word) => sum + (doubts.get(plain(word)) ?? 0), 0)
  return WORTH_OF_TOPIC * held - (doubt > MOST_DOUBT ? COST_OF_DOUBT : 0)
}

function written(text: string): string {
  const title = text.replace(LINK, '').replace(/[.,;:–—]$/, '')
  return title.charAt(0).toUpperCase() + title.slice(1)
}

/** The best title of each sentence, the strongest first. */
export function titlesOf(sentences: Sentence[]): string[] {
  const best = new Map<number, { text: string; worth: number }>()
  for (const { text, sentence, worth } of titlesWithin(sentences.map((each) => each.text))) {
    const own = worth + worthIn(sentences[sentence]!, text)
    if (own > (best.get(sentence)?.worth ?? -Infinity)) best.set(sentence, { text, worth: own })
  }
  // A single word is no stretch of several.
  const single = best.size === 0 ? sentences.map(({ text }) => text) : []
  return [
    ...[...best.values()]
      .toSorted((left, right) => right.worth - left.worth)
      .map(({ text }) => text),
    ...single,
  ].map(written)
}

/** The strongest thing that is said, unless another passage is called that. */
export function titleOfPassage(passage: Passage, taken: Set<string>): string {
  const titles = titlesOf(passage)
  const title = titles.find((each) => !taken.has(each)) ?? `${titles[0]} (${taken.size + 1})`
  taken.add(title)
  return title
}
