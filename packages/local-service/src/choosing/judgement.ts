import { lengthOf, type Passage } from './passages.ts'
import { titleOf } from './titles.ts'

/** What can be told of a passage from its words. */
export type Judgement = { score: number; label: string; why: string }

const PLAIN_SCORE = 58
const SCORE_OF_OPENING = 5
const SCORE_OF_REST = 3
const BEST_SCORE = 98

function whyOf(passage: Passage, title: string): string {
  const [opening] = passage
  const counting = passage.find(({ text }) => /\d/.test(text))
  const isQuestion = opening!.text.includes('?')
  if (!isQuestion && !counting) {
    const seconds = Math.round(lengthOf(passage) / 1_000)
    const count = passage.length === 1 ? 'one sentence' : `${passage.length} sentences`
    return `It stands on its own: ${count} in ${seconds} seconds.`
  }
  const facts = [
    ...(isQuestion ? ['opens with a question'] : []),
    ...(counting ? ['has a number'] : []),
  ]
  const quote = titleOf(counting ?? opening!)
  const isProof = quote !== title && (!counting || /\d/.test(quote))
  return `It ${facts.join(' and ')}${isProof ? `: “${quote}”` : ''}.`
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
