import type { MarkedPassage } from '@kavrix/request-reader'

import type { Reading } from './reading.ts'

const isNumber = ({ mark }: MarkedPassage): boolean => /^(?:count|some|further)$/.test(mark)

const HEADING = /^.*[:.,;!?]/s

/** "And two more", "plus 2 wide ones", but not "the goat, 2 clips" */
const isFurther = (text: string, { mark, start, text: { length } }: MarkedPassage): boolean =>
  mark === 'further' ||
  /(?:\b(?:and|n|plus)|[&+]) ?$/i.test(text.slice(0, start)) ||
  /^ (?:others?|more|further)\b/i.test(text.slice(start + length))

/**
 * "The goat in both formats, | and two more, upright": what is said of the clips that are named, and of those that are only
 * counted behind them. Nothing where there are none of one kind.
 */
export function countedBeside({
  text,
  passages,
}: Pick<Reading, 'text' | 'passages'>): { ofNamed: string; ofCounted: string } | undefined {
  const name = passages.findIndex(({ mark }) => mark === 'wanted' || mark === 'results')
  const number = passages.find(
    (each, at) =>
      name >= 0 &&
      at > name &&
      isNumber(each) &&
      isFurther(text, each) &&
      passages[at + 1]?.mark !== 'wanted',
  )
  if (!number) return undefined
  // "Both formats: the goat, and two more" speaks of all, but not "both formats for the goat".
  const [heading = ''] = HEADING.exec(text.slice(0, passages[name]!.start)) ?? []
  return {
    ofNamed: text.slice(0, number.start),
    ofCounted: `${heading}; ${text.slice(number.start)}`,
  }
}
