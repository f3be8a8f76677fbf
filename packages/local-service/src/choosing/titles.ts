import { titlesWithin } from '@kavrix/request-reader'

import { stemOf, wordsIn } from '../english/words.ts'
import type { Passage } from './passages.ts'
import type { Sentence } from './sentences.ts'

/** What it counts that a title holds a word of what somebody has asked for */
const WORTH_OF_TOPIC = 2
/** Of lines that were heard more unsurely, four of five hold a wrong word. */
const MOST_DOUBT = 1.5
/** Nobody wants a wrong word in their picture, unless nothing else there tells anything. */
const COST_OF_DOUBT = 10
/** Whoever opens with a question promises no later one instead. */
const COST_OF_OTHER_QUESTION = 5
/** A film is called by what its first minutes tell: naming an hour of talk takes a second. */
const MOST_SENTENCES = 150
const LONGEST = 56

const LINK = /^(?:and|but|so) (?=.*\p{L})/iu
/** A bracket or a quotation mark without the other one */
const TORN = /^[^(]*\)|\([^)]*$|^[^“]*”|“[^”]*$/u

function heldIn(topical: string[], text: string): number {
  const stems = new Set(wordsIn(text).map(stemOf))
  return topical.filter((stem) => stems.has(stem)).length
}

function worthIn({ topical, doubts }: Sentence, text: string): number {
  const held = topical.length > 0 ? heldIn(topical, text) : 0
  const doubt = [...doubts.values()].reduce((sum, own) => sum + own, 0)
  return WORTH_OF_TOPIC * held - (doubt > MOST_DOUBT ? COST_OF_DOUBT : 0)
}

function written(text: string): string {
  const title = text.replace(LINK, '').replace(/(?<=\p{L}.*)[\s.,;:–—]+$/u, '')
  const short = title.length > LONGEST ? `${title.slice(0, LONGEST)}…` : title
  return short.charAt(0).toUpperCase() + short.slice(1)
}

/** The best title of each sentence that has any which is open, the strongest first. */
export function titlesOf(
  passage: Sentence[],
  isOpen: (title: string) => boolean = () => true,
): string[] {
  const sentences = passage.slice(0, MOST_SENTENCES)
  const isAsking = (sentence?: Sentence): boolean => sentence?.text.endsWith('?') === true
  const isOther = (at: number): boolean =>
    at > 0 && isAsking(sentences[0]) && isAsking(sentences[at])
  const best = new Map<number, { text: string; worth: number }>()
  for (const { text, sentence, worth } of titlesWithin(sentences.map((each) => each.text))) {
    if (TORN.test(text) || !isOpen(text)) continue
    const cost = isOther(sentence) ? COST_OF_OTHER_QUESTION : 0
    const own = worth + worthIn(sentences[sentence]!, text) - cost
    if (own > (best.get(sentence)?.worth ?? -Infinity)) best.set(sentence, { text, worth: own })
  }
  const titles = [...best.values()].toSorted((left, right) => right.worth - left.worth)
  // What is said in a single word is no stretch of several.
  return (titles.length > 0 ? titles : sentences).map(({ text }) => written(text))
}

/** The strongest thing that is said, unless another passage is called that. */
export function titleOfPassage(passage: Passage, taken: Set<string>): string {
  const titles = titlesOf(passage)
  const title = titles.find((each) => !taken.has(each)) ?? `${titles[0]} (${taken.size + 1})`
  taken.add(title)
  return title
}
