import type { MarkedPassage } from '@kavrix/request-reader'

import { countNamed } from './counts.ts'

/** So many clips about one topic */
export type Share = { count: number; phrase: string }

/** "2 about the roof, 3 about the cellar", but "the roof: 2, the cellar: 3" */
export function sharesIn(passages: MarkedPassage[], present = 1): Share[] {
  const numbers = passages.filter(({ mark }) => mark === 'count' || mark === 'some')
  const topicBeside = (number: MarkedPassage | undefined, step: number) => {
    const beside = number && passages[passages.indexOf(number) + step]
    return beside?.mark === 'wanted' ? beside : undefined
  }
  const step = topicBeside(numbers.at(-1), 1) ? 1 : -1
  return numbers.flatMap((number) => {
    const topic = topicBeside(number, step)
    const isOfAll = number.mark === 'count' && numbers.length === 1
    if (!topic || isOfAll) return []
    return { count: countNamed(number.text, present) ?? 1, phrase: topic.text }
  })
}
