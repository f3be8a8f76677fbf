import { interestIn, lengthOf, type Passage } from './passages.ts'
import { titleOf } from './titles.ts'

/** What can be told of a passage from its words. */
export type Judgement = { score: number; label: string; why: string }

const LEAST_SCORE = 58
const BEST_SCORE = 98
/** How far the stories of a film are apart */
const SHARPNESS = 2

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
  const liked = 1 / (1 + Math.exp(-SHARPNESS * interestIn(passage)))
  const score = Math.round(LEAST_SCORE + (BEST_SCORE - LEAST_SCORE) * liked)
  return { score, label: labelOf(passage), why: whyOf(passage, title) }
}
