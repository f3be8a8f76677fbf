import type { MarkedPassage } from '@kavrix/request-reader'
import { MOST_OUTPUTS } from '@kavrix/service-records'

import { countNamed } from './counts.ts'
import { isFilm } from './films-marked.ts'
import { fractionIn } from './fractions.ts'

/** So many clips about one topic; below 1, such a part of all */
export type TopicShare = { count: number; phrase: string }

const isWanted = (each?: MarkedPassage): boolean => each?.mark === 'wanted'

/** "Money and paperwork", but not "money, the rest about the fair" */
const LONGEST_JOINT = ', and the '.length

const isListed = (passages: MarkedPassage[], at: number): boolean => {
  const before = passages[at - 1]
  // "2 from the interview, the sheep, please" are two from there.
  if (before && isFilm(before) !== isFilm(passages[at]!)) return false
  return !before || passages[at]!.start - before.start - before.text.length <= LONGEST_JOINT
}

/** How many clips are about what, as a message tells it; `present` tells how many there are. */
export function sharesIn(passages: MarkedPassage[], present?: number): TopicShare[] {
  const numbersOf = (mark: MarkedPassage['mark']) => passages.filter((each) => each.mark === mark)
  const topics = numbersOf('wanted')
  const [each] = numbersOf('each')
  const countIn = (words: string): number => Math.min(MOST_OUTPUTS, countNamed(words, present) ?? 1)
  if (each && topics.length > 1)
    return topics.map(({ text }) => ({ count: countIn(each.text), phrase: text }))
  // "3 about the bakery, one of them about the oven" are three.
  const [some, counts] = [numbersOf('some'), numbersOf('count')]
  const numbers = some.length > 0 ? some : counts.length > 1 ? counts : []
  // "The roof: 2, the cellar: 3"
  const told = passages.filter((each) => isWanted(each) || numbers.includes(each))
  const isBehind =
    told.length % 2 === 0 && told.every((each, at) => isWanted(each) === (at % 2 === 0))
  return numbers.flatMap((number): TopicShare[] => {
    const at = passages.indexOf(number)
    const topic = passages[at + (isBehind ? -1 : 1)]
    if (!topic || !isWanted(topic)) return []
    const part = present ? undefined : fractionIn(number.text)
    const count = part ?? countIn(number.text)
    // "2 of them should be practical: money and paperwork"
    const behind = passages.slice(at + 1)
    const others = behind.findIndex((next, place) => !isWanted(next) || !isListed(behind, place))
    const listed = isBehind ? [] : behind.slice(0, others < 0 ? undefined : others)
    return listed.length === count
      ? listed.map(({ text }) => ({ count: 1, phrase: text }))
      : [{ count, phrase: topic.text }]
  })
}
