import { titlesWithin } from '@kavrix/request-reader'

import type { Sentence } from './sentences.ts'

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

const costOf = ({ doubts }: Sentence): number =>
  [...doubts.values()].reduce((sum, own) => sum + own, 0) > MOST_DOUBT ? COST_OF_DOUBT : 0

function written(text: string): string {
  const title = text.replace(LINK, '').replace(/(?<=\p{L}.*)[\s.,;:–—]+$/u, '')
  const short = title.length > LONGEST ? `${title.slice(0, LONGEST)}…` : title
  return short.charAt(0).toUpperCase() + short.slice(1)
}

export type Title = {
  text: string
  /** The place of the sentence that says it */
  sentence: number
}

/** The best title of each sentence that has any which is open, the strongest first. */
export function titlesBySentence(
  story: Sentence[],
  isOpen: (title: string) => boolean = () => true,
): Title[] {
  const sentences = story.slice(0, MOST_SENTENCES)
  const isAsking = (sentence?: Sentence): boolean => sentence?.text.endsWith('?') === true
  const isOther = (at: number): boolean =>
    at > 0 && isAsking(sentences[0]) && isAsking(sentences[at])
  const best = new Map<number, Title & { worth: number }>()
  for (const { text, sentence, worth } of titlesWithin(sentences.map((each) => each.text))) {
    if (TORN.test(text) || !isOpen(text)) continue
    const cost = isOther(sentence) ? COST_OF_OTHER_QUESTION : 0
    const own = worth - costOf(sentences[sentence]!) - cost
    if (own > (best.get(sentence)?.worth ?? -Infinity))
      best.set(sentence, { text: written(text), sentence, worth: own })
  }
  return [...best.values()].toSorted((left, right) => right.worth - left.worth)
}

/** What these sentences may be called, the best first */
export function titlesOf(passage: Sentence[], isOpen?: (title: string) => boolean): string[] {
  const titles = titlesBySentence(passage, isOpen)
  // What is said in a single word is no stretch of several.
  return titles.length > 0
    ? titles.map(({ text }) => text)
    : passage.map(({ text }) => written(text))
}
