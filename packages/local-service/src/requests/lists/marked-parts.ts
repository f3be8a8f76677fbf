import type { MarkedPassage } from '@kavrix/request-reader'

import { certainly, doOverlap, endOf, inOrder, isPlace, rangeOf } from '../marked/passages.ts'
import { LONGEST_CLIP_MS } from '../words/asked-length.ts'
import { isMeasure } from './measures.ts'
import type { Part, PartList } from './parts.ts'
import { isOfWords } from './points.ts'
import { MINUTE, timesIn } from './times.ts'

/** Marked words, with the parts of a film that they tell by their times */
export type Passage = MarkedPassage & { parts?: Part[] }

/** Whether all of a list counts for the same place. */
export function isOnePlace(list: PartList, passages: MarkedPassage[]): boolean {
  const own = passages.filter((each) => doOverlap(list, rangeOf(each)))
  const isWhole = (each: MarkedPassage): boolean => {
    const { start, end } = rangeOf(each)
    return start <= list.start && end >= list.end && isPlace(each)
  }
  // Times within the first minute are overlooked, where others are left out on purpose.
  const isSeen = own.length > 0 || list.parts.some(({ to }) => to.ms > MINUTE)
  return isSeen && own.every(isWhole)
}

/** "The wasps: 1:04 to 1:24", "1:04 to 1:24 is the proposal", but not "about the wasps, 1:04 to 1:24" */
const NAMING = /^[\s:()[\]"–-]*(?:(?:there )?(?:is|are|was) )?(?:from |at )?$/i
const TOPIC = /\b(?:about|on|of|with) $/i

/** "Please find my cuts below ⏎ 2:14-3:01 ⏎ 11:40-12:22" */
const ABOVE = /(?:^|⏎)(?!\s*- )[^⏎]*⏎\s*$/u

/** What stands beside the times of a part, or above several, is its name, and no subject. */
function isNameOf({ start, end, parts }: PartList, passage: MarkedPassage, text: string): boolean {
  const own = rangeOf(passage)
  const between = own.end <= start ? text.slice(own.end, start) : text.slice(end, own.start)
  const isAbove =
    parts.length > 1 && /^[^⏎]*⏎\s*$/.test(between) && ABOVE.test(text.slice(0, start))
  return (
    passage.mark === 'wanted' &&
    (isAbove || NAMING.test(between)) &&
    !TOPIC.test(text.slice(0, own.start))
  )
}

/** No clip lasts "12:00 to 12:45". */
const isTooLong = ({ parts: [part] }: PartList): boolean =>
  part !== undefined && !isOfWords(part) && part.to.ms > LONGEST_CLIP_MS

/** "0:10 to 0:22 plus something about the oven" */
const opens = ({ start, end }: PartList, text: string): boolean =>
  !/[\p{L}\p{N}]/u.test(text.slice(0, start)) &&
  /^\s*(?:[&+]|(?:and|plus)\b)/i.test(text.slice(end))

const MOST_NAMED = 3
/** "Rye 12:00 to 12:45 ⏎ oven? ⏎ goose 20:10 to 20:50": a line that only names its part, in a list of such lines */
function isLine({ start, end }: PartList, lists: PartList[], text: string): boolean {
  const [before] = text.slice(0, start).split('⏎').slice(-1)
  const [behind] = text.slice(end).split('⏎')
  const words = `${before} ${behind}`.match(/\p{L}+/gu) ?? []
  return lists.length > 1 && text.includes('⏎') && words.length <= MOST_NAMED
}

/** A list as a place, whatever its reader took it for; nothing where it is none */
function placeOf(
  list: PartList,
  own: Passage[],
  lists: PartList[],
  text: string,
): Passage | undefined {
  const { start, end, parts } = list
  const [place] = own.filter(isPlace).toSorted((one, next) => next.likelihood - one.likelihood)
  // "11:20-11:58 alone" is no subject.
  const subject = own.find(
    (each) => each.mark === 'wanted' && each.start >= start && endOf(each) <= end,
  )
  const measure = isTooLong(list) ? own.find(isMeasure) : undefined
  // What has an order of its own is a place in any case, and so is what a list begins with.
  const isOrdered = parts.some(({ isOut }) => isOut !== undefined)
  const isPart = isOrdered || (own.length === 0 && (opens(list, text) || isLine(list, lists, text)))
  const meant = place ?? subject ?? measure ?? (isPart ? certainly('from', '') : undefined)
  const mark = place?.mark ?? 'from'
  return meant && { ...meant, mark, text: text.slice(start, end), start, parts }
}

/** How many clips a list tells of its parts, where nothing else does */
function countsOf({ start, parts }: PartList, others: Passage[]): Passage[] {
  const count = parts.reduce((sum, part) => sum + (part.count ?? 0), 0)
  const isCounted = count === 0 || others.some(({ mark }) => mark === 'count')
  return isCounted ? [] : [certainly('count', String(count), start)]
}

/** With each list as a single passage, in the words of the text */
export function withParts(passages: MarkedPassage[], lists: PartList[], text: string): Passage[] {
  const all = passages.map((each): Passage => {
    return { ...each, text: text.slice(each.start, endOf(each)) }
  })
  const placed = lists.reduce<Passage[]>((known, list) => {
    const own = known.filter((each) => doOverlap(list, rangeOf(each)))
    const place = placeOf(list, own, lists, text)
    if (!place) return known
    const others = known.filter((each) => !own.includes(each) && !isNameOf(list, each, text))
    return [...others, ...countsOf(list, others), place]
  }, all)
  return inOrder(placed)
}

const MOMENT = /^(?:at )?[\d:]+$/
const isMoment = ({ mark, text, parts }: Passage): boolean =>
  mark === 'leftOut' && !parts && MOMENT.test(text) && timesIn(text).length === 1

/** "Cut the cough at 0:45": of a whole video nobody can tell how much of that moment goes. */
export function withoutMoments(passages: Passage[]): Passage[] {
  const isNamed = passages.some(({ mark }) => mark === 'unwanted')
  return passages.flatMap((each): Passage[] => {
    if (!isMoment(each)) return [each]
    return isNamed ? [] : [{ ...each, mark: 'unwanted', text: each.text.replace(/^at /, '') }]
  })
}
