import type { ClipsAfter, Outcome, StoryAfter } from '@kavrix/request-reader'

import {
  countedBeside,
  countNamed,
  type MarkedPassage,
  namesKind,
  type Reading,
  shapesOfEachIn,
} from '../../../../requests/index.ts'
import { speaksOfSeveral } from '../../clips-spoken-of/number-words.ts'
import { saysFewer, wantsFewer } from '../../message/giving-way.ts'
import { isToldBy } from '../shown/new-stories.ts'
import { asPlanned } from '../there/as-it-is.ts'
import { isUntold, type Story } from '../there/stories-known.ts'

/** What is less likely than that isn't meant, however many clips somebody has counted. */
export const MOST_LACK = 5

/** How many clips come beside those that are there */
export const comingIn = ({ stories: after, added }: Outcome, stories: Story[]): number =>
  after.reduce(
    (sum, { shapes }, at) => sum + Math.max(0, shapes.length - stories[at]!.clips.length),
    added,
  )

/** How many clips go of those that are there */
export const goingIn = ({ stories: after }: Outcome, stories: Story[]): number =>
  after.reduce(
    (sum, { shapes }, at) => sum + Math.max(0, stories[at]!.clips.length - shapes.length),
    0,
  )

/** How many stories come, in however many shapes */
export const storiesComing = (after: Outcome, stories: Story[]): number =>
  after.added +
  after.stories.filter(({ shapes }, at) => shapes.length > 0 && stories[at]!.clips.length === 0)
    .length

/** Whether so many come, whether somebody counts clips, or stories of which one may come in several shapes */
const hasCount = (after: Outcome, count: number, stories: Story[]): boolean =>
  comingIn(after, stories) === count || storiesComing(after, stories) === count

const isNumber = ({ mark }: MarkedPassage): boolean => /^(?:count|further|some)$/.test(mark)
const isNumbered = ({ passages }: Reading): boolean => passages.some(isNumber)

/** "The goat in both formats, the organ only wide": of all that a message may mean, the likeliest that has each story which it names */
export function asNamed(after: ClipsAfter, said: Reading, stories: Story[]): ClipsAfter {
  const count = said.passages.filter(({ mark }) => mark === 'wanted').length
  if (isNumbered(said) || count < 2 || storiesComing(after, stories) >= count) return after
  const other = after.others.find(
    (each) => each.lack < MOST_LACK && storiesComing(each, stories) === count,
  )
  return other ? insteadOf(after, other) : after
}

const OF_EACH = /\beach\b/i
const JOINT = /^(?:,|,? (?:and|n|plus)| ?[&+])$/i

/** "Square ones for the hike and the letter" are two, where nothing else counts them. */
export function namedInTurn(said: Reading): number | undefined {
  const { text, passages } = said
  const names = passages.filter(({ mark }) => mark === 'wanted')
  const isList = names.slice(1).every(({ start }, at) => {
    const before = names[at]!
    return JOINT.test(text.slice(before.start + before.text.length, start).trimEnd())
  })
  const isOfSeveral = names.length > 1 && (OF_EACH.test(text) || speaksOfSeveral(text))
  return isOfSeveral && isList && !isNumbered(said) ? names.length : undefined
}

/** With a clip for each name of a list that wants one of each, also where a network takes several for one */
export function withEachNamed<After extends Outcome>(
  after: After,
  said: Reading,
  stories: Story[],
): After {
  const lacking = (namedInTurn(said) ?? 0) - comingIn(after, stories)
  return OF_EACH.test(said.text) && lacking > 0 ? { ...after, added: after.added + lacking } : after
}

/** Whoever counts new clips gets so many: of all that a message may mean, the likeliest that has them */
export function asCounted(
  after: ClipsAfter,
  count: number | undefined,
  stories: Story[],
): ClipsAfter {
  if (!count || hasCount(after, count, stories)) return after
  const other = after.others.find(
    (each) => each.lack < MOST_LACK && comingIn(each, stories) === count,
  )
  return other ? insteadOf(after, other) : after
}

/** "The wedding, one square, one wide" */
const countsShapes = ({ text, passages }: Reading): boolean =>
  shapesOfEachIn(text).length > 0 &&
  passages.every((each) => !isNumber(each) || countNamed(each.text) === 1)

/**
 * "10 clips, one of them about the harbour", "the wedding and the harbour, square. And one more": a first order gets as many
 * as it counts, and those that it counts beside others come whatever shapes these have.
 */
export function withAllOrdered<After extends Outcome>(
  after: After,
  count: number | undefined,
  said: Reading,
  stories: Story[],
): After {
  const isBeside = countedBeside(said) !== undefined
  if (!isNumbered(said) || (countsShapes(said) && !isBeside)) return after
  const missing = (count ?? 0) - (isBeside ? storiesComing : comingIn)(after, stories)
  return missing > 0 ? { ...after, added: after.added + missing } : after
}

const isRefusal = ({ mark }: MarkedPassage): boolean => mark === 'unwanted' || mark === 'results'

/** Whether a plan has a story for anything else than that somebody named it */
const isAnyone = ({ planned }: Story): boolean =>
  planned.every(({ told }) => (told?.topics ?? []).every(namesKind))

/**
 * "Not the ferry", "the goat rather than the ferry": whoever tells which stories of a plan they don't want gets as many
 * others, unless they had named these themselves, and loses none that they don't name.
 */
export function asManyAsPlanned<After extends Outcome>(
  after: After,
  { text, passages }: Reading,
  stories: Story[],
): After {
  const isOfRefusal = passages.every(isRefusal)
  // What is swapped goes for what comes.
  const isOfNames =
    passages.some(isRefusal) &&
    passages.every((each) => isRefusal(each) || each.mark === 'wanted') &&
    !(isOfRefusal ? wantsFewer(text) : saysFewer(text))
  const isGone = (at: number): boolean =>
    stories[at]!.clips.length === 0 &&
    stories[at]!.planned.length > 0 &&
    after.stories[at]!.shapes.length === 0
  const isNamed = (at: number): boolean =>
    passages.some((each) => isRefusal(each) && isToldBy(each.text, stories[at]!.known))
  const gone = [...stories.keys()].filter(isGone)
  const named = gone.filter(isNamed)
  const isAnyNew =
    after.added > 0 ||
    after.stories.some(({ shapes }, at) => shapes.length > 0 && isUntold(stories[at]!))
  if (!isOfNames || named.length === 0 || (isAnyNew && isOfRefusal)) return after
  return {
    ...after,
    stories: after.stories.map((story, at): StoryAfter => {
      const isStaying = gone.includes(at) && !named.includes(at)
      return isStaying ? asPlanned(stories).stories[at]! : story
    }),
    added: isAnyNew ? after.added : named.filter((at) => isAnyone(stories[at]!)).length,
  }
}

/** With another outcome in the place of the one that a message was taken for, which it may still mean */
export const insteadOf = (
  { others, ...taken }: ClipsAfter,
  other: ClipsAfter['others'][0],
): ClipsAfter => ({
  ...other,
  others: [{ ...taken, lack: 0 }, ...others.filter((each) => each !== other)],
})
