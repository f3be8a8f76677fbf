import {
  isLength,
  type MarkedPassage,
  MOST_ORDERS,
  ordersSaidIn,
  type Present,
  type Reading,
  readingOf,
} from '../../../../requests/index.ts'
import { presentOf, type PresentPlan } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { isOfClip } from '../../marked.ts'
import { placesAbout } from '../../named-clips/clips-about.ts'
import { changesPlan, type Latest, type Wish } from '../../wish.ts'

/** Also behind a smiley */
const SENTENCES = /(?<=[.!?]\s+|:[()]\s+)(?=\S)/

/** One thing that a message says, with what it names for that */
export type Said = { read: Reading; names: MarkedPassage[]; besides: MarkedPassage[] }

/** "And the ring one": what only names clips says them of the order before it. */
function isOnlyNaming({ acts, subjects, passages, looks }: Reading): boolean {
  const { aspect, length, level } = looks
  return (
    acts.every((act) => act === 'change' || act === 'chat') &&
    subjects.length === 0 &&
    passages.length > 0 &&
    passages.every(({ mark }) => mark === 'results') &&
    (aspect ?? length ?? level) === undefined
  )
}

const JOINED = /^\W*(?:and|&|or)\b|\b(?:too|as well|also)\b/i

/** "Bin the roof one and the ring one", "the roof one can go. The ring one too" is a single order. */
const withNamesJoined = (orders: string[], present: Present): string[] =>
  orders.reduce<string[]>((all, order) => {
    const last = all.at(-1)
    const isOfLast =
      last !== undefined &&
      JOINED.test(order) &&
      readingOf(last, present).subjects.includes('delete') &&
      isOnlyNaming(readingOf(order, present))
    return isOfLast ? [...all.slice(0, -1), last + order] : [...all, order]
  }, [])

/** "Drop the goat, and a 15 second version of the van": the clip that an order names, though only it tells that by itself */
function namesAlone({ passages }: Reading, from: number, clips: PresentPlan): MarkedPassage[] {
  const names = passages.filter(({ mark }) => mark === 'wanted' || mark === 'results')
  return names
    .filter(({ text }) => placesAbout(text, clips).length === 1)
    .map((each) => ({ ...each, mark: 'results', start: from + each.start }))
}

/** What a message says, one thing after the other */
export function partsSaidIn(
  { text }: Reading,
  passages: MarkedPassage[],
  clips: PresentPlan,
): Said[] {
  const { present } = clips
  let end = 0
  const sentences = text.split(SENTENCES)
  const orders = (sentences.length > MOST_ORDERS ? [text] : sentences).flatMap((sentence) =>
    ordersSaidIn(sentence, present),
  )
  return withNamesJoined(orders, present).map((part) => {
    const start = end
    end += part.length
    const read = readingOf(part, present)
    const marked = passages.filter((each) => each.start >= start && each.start < end)
    const own = marked.every(isLength) ? [...marked, ...namesAlone(read, start, clips)] : marked
    // "As short as the goat one": only the clips that are there tell how long that is.
    const compared = read.passages.some(isLength) ? [] : marked.filter(isLength)
    return {
      read: { ...read, passages: [...read.passages, ...compared] },
      names: own.filter(isOfClip),
      besides: own.filter((each) => !isOfClip(each)),
    }
  })
}

export const isOrder = ({ read: { acts } }: Said): boolean =>
  changesPlan(acts) || acts.includes('tool')

/** Whether a message orders new clips, and speaks of none that is there */
export const isOnlyOfNew = ({ acts, passages }: Reading): boolean =>
  acts.length > 0 && acts.every((act) => act === 'more') && !passages.some(isOfClip)

/** The lengths that are said of further clips: behind these, and with no clip between them that is there */
export const lengthsOfNew = (said: Reading): MarkedPassage[] =>
  said.passages.filter((each, at, all) => {
    const before = all.slice(0, at).findLast((other) => !isLength(other))
    const isOfNew = all.some(({ mark, start }) => mark === 'further' && start < each.start)
    const isBehind = isOfNew && (before?.mark === 'further' || before?.mark === 'wanted')
    return isLength(each) && (isBehind || isOnlyOfNew(said))
  })

/** What a message says of a further clip, where it orders anything else, too */
export function orderOfNew({ said }: Latest, there: Wish, facts: Facts): Reading | undefined {
  const parts = partsSaidIn(said, said.passages, presentOf(there, facts)).filter(isOrder)
  const [ofNew, other] = parts.filter(({ read }) => read.acts.includes('more'))
  return parts.length > 1 && !other ? ofNew?.read : undefined
}
