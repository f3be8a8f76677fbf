import type { MarkedPassage } from '@kavrix/request-reader'

import { countNamed } from './counts.ts'

/** So many clips about one topic */
export type Share = { count: number; phrase: string }

/** "2 about the roof, 3 about the cellar", but "the roof: 2, the cellar: 3" */
export function sharesIn(passages: MarkedPassage[], present = 1): Share[] {
  const numbersOf = (mark: MarkedPassage['mark']) => passages.filter((each) => each.mark === mark)
  // "3 about the bakery, one of them about the oven" are three.
  const [some, counts] = [numbersOf('some'), numbersOf('count')]
  const numbers = some.length > 0 ? some : counts.length > 1 ? counts : []
  const topicBeside = (number: MarkedPassage | undefined, step: number) => {
    const beside = number && passages[passages.indexOf(number) + step]
    return beside?.mark === 'wanted' ? beside : undefined
  }
  const step = topicBeside(numbers.at(-1), 1) ? 1 : -1
  return numbers.flatMap((number): Share[] => {
    const topic = topicBeside(number, step)
    if (!topic) return []
    const count = countNamed(number.text, present) ?? 1
    // "2 of them should be practical: money and paperwork"
    const behind = passages.slice(passages.indexOf(number) + 1)
    const others = behind.findIndex(({ mark }) => mark !== 'wanted')
    const topics = behind.slice(0, others < 0 ? undefined : others)
    return topics.length === count
      ? topics.map(({ text }) => ({ count: 1, phrase: text }))
      : [{ count, phrase: topic.text }]
  })
}
