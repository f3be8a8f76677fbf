import type { MarkedPassage, MessageReading } from '@kavrix/request-reader'

import { doOverlap, type Range, rangeOf } from './marked/passages.ts'

const DAY =
  '(?:day|week|weekend|weekday|month|morning|noon|afternoon|evening|night|(?:mon|tues|wednes|thurs|fri|satur|sun)day)s?'
const CLOCK = String.raw`(?:,? (?:at |around )?\d{1,2}(?:[:.]\d\d)?(?: ?[ap]\.?m\b)?(?: ?o'?clock)?)`

export const WEEKDAY = '(?:mon|tue(?:s)?|wed(?:nes)?|thu(?:rs)?|fri|sat(?:ur)?|sun)(?:days?)?'
const SOON = '(?:tonight|today|tomorrow|on (?:\\S+ )?\\w+day)'

/** "Every Friday evening at 8", "on Monday at 18:00", "2 a week", "mon, wed and fri", "out tonight" */
const POSTING_TIME = new RegExp(
  String.raw`\b(?:${WEEKDAY}(?:(?:,| and|,? then| to| -)* ${WEEKDAY}\b)+|(?:out|up|online|live) ${SOON}${CLOCK}?|(?:every|each) (?:\S+ )?${DAY}(?: ${DAY})?${CLOCK}?|(?:for|on|by) (?:next )?${DAY}(?: ${DAY})?${CLOCK}|(?:once|twice|one|two|three|\d+) (?:a|per) (?:day|week))(?=$|[^\p{L}\p{N}])`,
  'iu',
)

function postingTimeIn(text: string): Range | undefined {
  const found = POSTING_TIME.exec(text)
  return found ? { start: found.index, end: found.index + found[0].length } : undefined
}

/** When clips are to be posted is neither their topic nor their number: it is a question of its own. */
export function withPostingTime(reading: MessageReading, text: string): MessageReading {
  const time = postingTimeIn(text)
  if (!time) return reading
  const isInTime = (each: MarkedPassage): boolean => doOverlap(time, rangeOf(each))
  // "About what she does every morning"
  if (reading.passages.some((each) => isInTime(each) && each.start < time.start)) return reading
  const { acts, subjects } = reading
  return {
    ...reading,
    acts: [...new Set([...acts, 'place' as const])],
    subjects: [...new Set([...subjects, 'schedule' as const])],
    passages: reading.passages.filter((each) => !isInTime(each)),
  }
}
