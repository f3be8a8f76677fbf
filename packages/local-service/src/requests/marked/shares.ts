import type { MarkedPassage } from '@kavrix/request-reader'

import { countNamed } from './counts.ts'

/** So many clips about one topic */
export type Share = { count: number; phrase: string }

const isNumber = ({ mark }: MarkedPassage): boolean => mark === 'count' || mark === 'some'

/** "2 about the roof, 3 about the cellar", but "the roof: 2, the cellar: 3" */
export function sharesIn(passages: MarkedPassage[], text: string, present = 1): Share[] {
  const numbers = passages.filter(isNumber)
  const some = numbers.filter(({ mark }) => mark === 'some')
  const isOfEach = numbers.every(
    (number) => passages[passages.indexOf(number) + 1]?.mark === 'wanted',
  )
  // "3 about the bakery, one of them about the oven" are three.
  const isOfAll = some.length > 0 && OF_THEM.test(text)
  const all = isOfEach && !isOfAll ? numbers : some
  const taken = new Set<MarkedPassage>()
  const isWanted = (at: number): boolean => passages[at]?.mark === 'wanted'
  const isBehind = all.every((number) => isWanted(passages.indexOf(number) + 1))
  const isBefore = !isBehind && all.every((number) => isWanted(passages.indexOf(number) - 1))
  return all.flatMap((number) => {
    const at = passages.indexOf(number)
    const beside = [passages[at + 1], passages[at - 1]]
    const topic = (isBefore ? beside.toReversed() : beside).find(
      (each) => each?.mark === 'wanted' && !taken.has(each),
    )
    if (!topic || (number.mark === 'count' && numbers.length === 1)) return []
    taken.add(topic)
    return { count: countNamed(number.text, present) ?? 1, phrase: topic.text }
  })
}

const OF_THEM = /\bof (?:them|these|those|which)\b/i
