import type { MarkedPassage } from '@kavrix/request-reader'

import type { Passage } from './lists/marked-parts.ts'
import { isOfClipLength, placesMarked, topicOfPlace } from './lists/places.ts'
import { countNamed } from './marked/counts.ts'
import { certainly, endOf, inOrder } from './marked/passages.ts'
import type { Reading } from './reading.ts'
import { topicNamed } from './topic-phrases.ts'
import { isMood } from './words/moods.ts'
import { AMOUNT_OR_NONE } from './words/numbers.ts'
import { isWithin } from './words/topics.ts'

const isClip = (each: Passage): boolean =>
  each.parts !== undefined &&
  placesMarked([each]).every((place) => !place.isOut && isOfClipLength(place))

const CLIP = String.raw`(?:(?:an?|another|the|${AMOUNT_OR_NONE})\s(?:(?:more|other)\s)?(?:clips?|shorts?|reels?|tiktoks?|videos?|ones?|moments?|bits?|parts?)\s|(?:another|something|anything|${AMOUNT_OR_NONE})\s(?:more\s)?)`
/** Between two items of a list: what is only "about" something tells more of the item before it. */
const AND = new RegExp(
  String.raw`^[\s,;()]*(?:(?:and|plus|also|then|as well as)\s|[&+]\s*)+(?:${CLIP}?(?:about|on|of|with|from)\s)?(?:${CLIP})?(?:the\s)?$`,
  'iu',
)
const COMMA = new RegExp(
  String.raw`^\s*(?:[,;/|]|⏎)\s*(?:[-•*]\s+)?(?:${CLIP}(?:(?:about|on|of|with|from)\s)?)?(?:the\s)?$`,
  'iu',
)
const MOMENT = '(?:clips?|ones?|moments?|bits?|parts?|highlights?|stor(?:y|ies))'
/** An item that may be any moment: "2 others", "the funniest bit", "one of your choice" */
const ANY = new RegExp(
  String.raw`(?<=(?<joint>^|[,;:&+⏎-]|\b(?:and|plus|also))\s*)(?:(?<count>${AMOUNT_OR_NONE}|an)\s?(?:(?:others?|more|further)\b(?:\s${MOMENT})?|(?:of your choice|(?:that )?you (?:like|pick|choose))\b)|the (?:\p{L}+est|best|most \p{L}+)(?:\s(?<several>${AMOUNT_OR_NONE}))?\s${MOMENT}\b|something (?:else|\p{L}+y)\b)(?=\s*(?:$|[,;.!?&+⏎]|(?:and|plus|please|from)\b))`,
  'iu',
)

const isNumber = ({ mark }: MarkedPassage): boolean => /^(?:count|some|further)$/.test(mark)

/** What stands in a list beside parts of a film: a subject, or any moment */
const isItem = ({ mark, text }: MarkedPassage): boolean =>
  mark === 'wanted' || mark === 'further' || (mark === 'other' && isMood(text))

/** "3 clips: …" tells how many there are of whatever follows. */
const isTotal = (number: MarkedPassage, text: string): boolean =>
  number.mark === 'count' && /^(?: \p{L}+){0,3}\s*[:,(⏎–-]/u.test(text.slice(endOf(number)))

/** With so many further clips where a list holds any moments beside its parts */
function withAnyMoments(passages: Passage[], text: string): Passage[] {
  const found = ANY.exec(text)
  // "12:00 to 12:45, the best moment of the evening"
  const isItem = found && !(found.groups!.joint === ',' && /^the /i.test(found[0]))
  if (!isItem || !passages.some(isClip)) return passages
  const { 0: said, index, groups = {} } = found
  const others = passages.filter((each) => each.start < index || each.start >= index + said.length)
  const count = countNamed(groups.count ?? groups.several ?? '1') ?? 1
  return inOrder([...others, certainly('further', String(count), index)])
}

/** Whether one of two neighbours in a list is a part of the film, and the other one something else. */
function areApart(one: Passage, next: Passage, text: string, isLong: boolean): boolean {
  if (isClip(one) === isClip(next)) return false
  const between = text.slice(endOf(one), next.start)
  const joint = between.slice(Math.max(0, between.lastIndexOf('⏎')))
  const isLined = /^⏎\s*- /.test(joint + next.text)
  // "The goose story, 12:00 to 12:45" names a part.
  return AND.test(joint) || (COMMA.test(joint) && (isClip(one) || isLong || isLined))
}

const one = (start: number): Passage => certainly('some', '1', start)

/** With a number in front of each item, and each part as what is said there */
function withNumbers(passages: Passage[], text: string): Passage[] {
  const hasTotal = passages.some((each) => isTotal(each, text))
  const isCounting = (each: Passage, next?: Passage): boolean =>
    isNumber(each) &&
    !isTotal(each, text) &&
    each.mark !== 'further' &&
    next !== undefined &&
    (isClip(next) || next.mark === 'wanted')
  return passages.flatMap((each, at): Passage[] => {
    if (each.mark === 'further' && hasTotal) return []
    const isOfOne = countNamed(each.text) === 1
    if (isCounting(each, passages[at + 1])) return isOfOne ? [] : [{ ...each, mark: 'some' }]
    if (isClip(each))
      return placesMarked([each]).flatMap((place) => {
        const topic = { ...each, mark: 'wanted' as const, text: topicOfPlace(place)! }
        return [one(each.start), { ...topic, parts: undefined }]
      })
    const before = passages[at - 1]
    const isCounted = before && isCounting(before, each) && countNamed(before.text) !== 1
    return each.mark === 'wanted' && !isCounted ? [one(each.start), each] : [each]
  })
}

/** "5 clips, one of them 12:00 to 12:45" */
const OF_THEM = /\bone of (?:them|these|those)(?: \p{L}+){0,3} $/iu

/**
 * "12:00 to 12:45 and the goose story": of a list with parts that are clips as they are, each item is a
 * clip, and none is looked for in another one.
 */
export function withItemsApart(said: Reading): Reading {
  const { text } = said
  // "12:00 to 12:45 and 2 from the second half"
  if (said.passages.some((each) => each.mark === 'from' && !isClip(each))) return said
  // "The treasurer is the most important one" speaks of a part that is there.
  const names = said.passages.flatMap(({ parts = [] }) => parts.flatMap(({ name }) => name ?? []))
  const isThere = ({ mark, text: words }: Passage): boolean =>
    mark === 'wanted' && names.some((name) => isWithin(topicNamed(words), topicNamed(name)))
  const told = said.passages.filter((each) => !isThere(each))
  const passages = withAnyMoments(told, text)
  const items = passages.filter((each) => isClip(each) || isItem(each))
  const isApart = items.some(
    (each, at) =>
      (at > 0 && areApart(items[at - 1]!, each, text, items.length > 2)) ||
      (isClip(each) && OF_THEM.test(text.slice(0, each.start))),
  )
  if (isApart) return { ...said, passages: withNumbers(passages, text) }
  return told.length < said.passages.length ? { ...said, passages: told } : said
}
