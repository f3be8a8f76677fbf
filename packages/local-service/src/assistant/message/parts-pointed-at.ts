import {
  askedOf,
  certainly,
  firstOrderOf,
  isOfClipLength,
  isQuestion,
  isSamePart,
  type MarkedPassage,
  namesClip,
  partsOfClips,
  type Place,
  placesMarked,
  type Reading,
  readingOf,
  topicOfPlace,
  withItemsApart,
  withKnownTimes,
} from '../../requests/index.ts'
import { changesPlan, FORMS } from '../wish.ts'
import type { PresentPlan } from './present.ts'

const COUNTS = new Set<MarkedPassage['mark']>(['count', 'further', 'some'])
const FURTHER = /\b(?:plus|also|too|as well|add|more)\b/i
const ADDING = /\b(?:and|plus|also|too|as well|add|another|more)\b/i

/** Whether parts come in the place of what there is, as whoever has finished clips would mean it. */
function isInstead({ text, passages }: Reading, { present }: PresentPlan): boolean {
  const there = { state: 'made', form: 'clips', count: present.count } as const
  return passages.some(namesClip) || readingOf(withKnownTimes(text), there).acts.includes('others')
}

/** "12:00 to 12:45 and the goose": a part and a topic in one list are clips of their own, beside finished ones. */
function withItemsCounted(
  said: Reading,
  { present }: PresentPlan,
  request: string,
): Reading | undefined {
  const { acts, passages, text } = said
  const apart = withItemsApart(said)
  if (apart === said || passages.some(namesClip)) return undefined
  const items = apart.passages.filter(({ mark }) => mark === 'wanted')
  const { places } = askedOf(request)
  const isFurther = present.state === 'made' || FURTHER.test(text)
  const count = certainly(isFurther ? 'further' : 'count', String(items.length), text.length)
  return {
    ...said,
    acts: [isFurther ? 'more' : 'change', ...acts.filter(isQuestion)],
    passages: [...(isFurther ? items : apart.passages), count],
    struck: isFurther ? [] : (present.about ?? []),
    letIn: isFurther ? [] : partsOfClips(places, present.count).map(({ phrase }) => phrase),
    inDoubt: undefined,
  }
}

/** The parts that a message points at, where each is a clip as it is */
function clipsPointedAt({ acts, passages }: Reading, { present }: PresentPlan): Place[] {
  const shown = placesMarked(passages.filter(({ parts }) => parts)).filter(({ isOut }) => !isOut)
  const areClips = shown.every((place) => place.count !== undefined || isOfClipLength(place))
  // "A trailer with 3:00 to 3:10" is no clip of that.
  const isOfElse = FORMS.some((form) => form !== 'clips' && acts.includes(form))
  return present.form === 'clips' && areClips && !isOfElse && changesPlan(acts) ? shown : []
}

/**
 * Whoever points at a part of the film beside a plan or clips that are there wants one clip more, unless it
 * comes in the place of another one.
 */
export function withPartsCounted(said: Reading, plan: PresentPlan, request: string): Reading {
  const { acts, passages, text } = said
  const { present, filmMs } = plan
  const shown = clipsPointedAt(said, plan)
  if (shown.length === 0) return said
  const items = withItemsCounted(said, plan, request)
  if (items) return items
  const isMade = present.state === 'made'
  const planned = askedOf(request).places.filter(({ from }) => from.ms < filmMs)
  const isOpen = !isMade && partsOfClips(planned, present.count).length === 0
  // "3:10 to 3:40 and 8:00 to 8:45" adds nothing to what there is.
  const around = passages.reduce(
    (left, each) => (each.parts ? left.replace(each.text, '') : left),
    text,
  )
  const isAdded = ADDING.test(around)
  // "3 clips", and then "from 1:00 to 2:00"
  if (isOpen && !isAdded && shown.length === 1 && planned.length > 0) return said
  // "1:00 to 1:20 of the second video" only tells which film was meant.
  const isKnown = !isMade && shown.every((place) => planned.some((each) => isSamePart(each, place)))
  const isOfOthers =
    isKnown || (isOpen ? !isAdded : !acts.includes('more') && isInstead(said, plan))
  // "1:04-1:24 and 3:10-3:40 as one clip"
  const sum = shown.reduce((all, { count: own = 1 }) => all + own, 0)
  const number = firstOrderOf(text).count === 1 ? 1 : sum
  const count = certainly(isOfOthers ? 'count' : 'further', String(number), text.length)
  const others = passages.filter(({ mark }) => !COUNTS.has(mark))
  const isBeside = isOpen && isAdded
  const topics = shown.flatMap((place) => topicOfPlace(place) ?? [])
  return {
    ...said,
    acts: [!isOfOthers ? 'more' : isMade ? 'others' : 'change', ...acts.filter(isQuestion)],
    // Clips that may be from anywhere stay so beside one that is not.
    passages: isBeside
      ? [
          ...others.filter(({ parts }) => !parts),
          count,
          ...topics.map((topic) => certainly('wanted', topic, text.length)),
        ]
      : [...others, count],
    struck: [],
    ...(!isBeside && { isOfParts: true }),
  }
}
