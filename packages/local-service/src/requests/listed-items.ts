import type { MarkedPassage } from '@kavrix/request-reader'

import type { Passage } from './lists/marked-parts.ts'
import { isOfClipLength, placesMarked, topicOfPlace } from './lists/places.ts'
import { countNamed } from './marked/counts.ts'
import type { Reading } from './reading.ts'
import { isMood } from './words/moods.ts'

const isClip = (each: Passage): boolean =>
  each.parts !== undefined &&
  placesMarked([each]).every((place) => !place.isOut && isOfClipLength(place))

const CLIP = String.raw`(?:(?:an?|one|another|1|the)\s(?:(?:more|other)\s)?(?:clip|short|reel|tiktok|video|one|moment|bit|part)\s|(?:one|another|something|anything)\s)`
/** Between two items of a list: what is only "about" something tells more of the item before it. */
const AND = new RegExp(
  String.raw`^[\s,;()]*(?:(?:and|plus|also|then|as well as)\s|[&+]\s*)(?:${CLIP}?(?:about|on|of|with|from)\s)?(?:${CLIP})?(?:the\s)?$`,
  'iu',
)
const COMMA = new RegExp(
  String.raw`^\s*(?:[,;/|]|⏎)\s*(?:[-•*]\s+)?(?:${CLIP}(?:(?:about|on|of|with|from)\s)?)?(?:the\s)?$`,
  'iu',
)
const OTHERS = /^ (?:others?|more|further)\b/i

const isNumber = ({ mark }: MarkedPassage): boolean => /^(?:count|some|further)$/.test(mark)

/** What stands in a list beside parts of a film: a subject, a mood, or so many others */
const isItem = (each: MarkedPassage, whole: string): boolean =>
  each.mark === 'wanted' ||
  (each.mark === 'other' && isMood(each.text)) ||
  (isNumber(each) && OTHERS.test(whole.slice(each.start + each.text.length)))

/** Whether one of two neighbours in a list is a part of the film, and the other one something else. */
function areApart(one: Passage, next: Passage, text: string, isLong: boolean): boolean {
  if (isClip(one) === isClip(next)) return false
  const between = text.slice(one.start + one.text.length, next.start)
  const joint = between.slice(Math.max(0, between.lastIndexOf('⏎')))
  const isLined = /^⏎\s*- /.test(joint + next.text)
  // "The goose story, 12:00 to 12:45" names a part.
  return AND.test(joint) || (COMMA.test(joint) && (isClip(one) || isLong || isLined))
}

const one = (start: number): Passage => {
  return { mark: 'some', text: '1', start, likelihood: 1, contrary: 0 }
}

/**
 * "12:00 to 12:45 and the goose story": of a list with parts that are clips as they are, each item is a
 * clip, and none is looked for in another one.
 */
export function withItemsApart(said: Reading): Reading {
  const { text, passages } = said
  const items = passages.filter((each) => isClip(each) || isItem(each, text))
  const isApart = items.some(
    (each, at) => at > 0 && areApart(items[at - 1]!, each, text, items.length > 2),
  )
  if (!isApart) return said
  const isCounting = (each: Passage, next?: Passage): boolean =>
    isNumber(each) && next !== undefined && (isClip(next) || next.mark === 'wanted')
  return {
    ...said,
    passages: passages.flatMap((each, at): Passage[] => {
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
    }),
  }
}
