import type { ClipsAfter, Outcome, StoryAfter } from '@kavrix/request-reader'

import {
  countedBeside,
  countNamed,
  type MarkedPassage,
  namesKind,
  type Reading,
  shapesOfEachIn,
} from '../../../../requests/index.ts'
import {
  othersCounted,
  speaksOfOthers,
  speaksOfSeveral,
} from '../../clips-spoken-of/number-words.ts'
import { saysFewer, wantsFewer } from '../../message/giving-way.ts'
import type { Latest } from '../../wish.ts'
import { isToldBy } from '../shown/new-stories.ts'
import { asPlanned } from '../there/as-it-is.ts'
import { isOfExtent } from '../there/planned-clips.ts'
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
const goingIn = ({ stories: after }: Outcome, stories: Story[]): number =>
  after.reduce(
    (sum, { shapes }, at) => sum + Math.max(0, stories[at]!.clips.length - shapes.length),
    0,
  )

/** How many stories come, in however many shapes */
const storiesComing = (after: Outcome, stories: Story[]): number =>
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

const REST = /\bthe (?:others?|rest)\b/i

/** "Two more", "two more: one with the goat, and the other one is up to you" */
export function furtherCounted({ said }: Pick<Latest, 'said'>): number | undefined {
  const [further, other] = said.passages.filter(({ mark }) => mark === 'further')
  if (!further) return undefined
  const count = countNamed(further.text)
  const isWhole = (count ?? 0) > 1 && REST.test(said.text.slice(other?.start))
  return !other || isWhole ? count : undefined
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

const TOTAL = /\b(?:altogether|all together|in total|in all|overall)\b/i
/** "Make it six" */
const MAKING = /\bmake (?:it|that|them|those) (?:up to )?$/i
const AS_MANY =
  /\b(?:(?:the )?same (?:number|amount)|as many)\b(?: (?:of (?:them|these|those)|clips))? (?:again|more|others)\b|\bdouble the (?:number|amount)\b/i

/** "I'd like five altogether", "the same number again": how many come beside so many that stay */
function countedWith({ text, passages }: Reading, staying: number): number | undefined {
  if (AS_MANY.test(text)) return staying
  const count = passages.find(
    ({ mark, start, text: words }) =>
      (mark === 'count' || mark === 'further') &&
      !/\b(?:more|further|new|other|extra)\b/i.test(`${words}${text.slice(start + words.length)}`),
  )
  const isOfAll = count && (TOTAL.test(text) || MAKING.test(text.slice(0, count.start)))
  const all = isOfAll ? countNamed(count.text) : undefined
  return all && all > staying ? all - staying : undefined
}

/** How many new clips a message wants, as far as it tells that */
function newCounted({ acts, said }: Latest): number | undefined {
  return (
    furtherCounted({ said }) ??
    (acts.every((act) => act === 'more') ? namedInTurn(said) : undefined)
  )
}

/**
 * As many new clips as a message counts. "2 more about the lake", of which there is only one: others come with it, until
 * there are so many.
 */
export function withAllCounted(after: ClipsAfter, latest: Latest, stories: Story[]): ClipsAfter {
  const there = stories.reduce((sum, { clips }) => sum + clips.length, 0)
  const whole = countedWith(latest.said, there - goingIn(after, stories))
  const count = whole ?? newCounted(latest)
  const counted = asCounted(after, count, stories)
  const missing = (count ?? 0) - comingIn(counted, stories)
  const isOnlyCounted = whole ?? !latest.said.passages.some(({ mark }) => mark === 'wanted')
  if (count && isOnlyCounted && storiesComing(counted, stories) > count) {
    const surplus = storiesComing(counted, stories) - count
    return { ...counted, added: Math.max(0, counted.added - surplus) }
  }
  return { ...counted, added: counted.added + Math.max(0, missing) }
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

/** "Bring something shorter in its place" wants no shorter version of what goes. */
function withChangedReplaced(after: ClipsAfter, stories: Story[]): ClipsAfter {
  const isChanged = (story: StoryAfter, at: number): boolean =>
    stories[at]!.clips.length > 0 && isOfExtent(story)
  if (goingIn(after, stories) > 0 || comingIn(after, stories) === 0) return after
  return {
    ...after,
    stories: after.stories.map((story, at) =>
      isChanged(story, at) ? { ...story, shapes: [], extent: 'same' as const } : story,
    ),
  }
}

/** "Replace the last two, one of them with the goat": what it names is among those that come. */
export const namesAmong = ({ passages }: Reading): boolean =>
  passages.some(({ mark }, at) => mark === 'some' && passages[at + 1]?.mark === 'wanted')

/**
 * "Can number 3 be replaced?", "others, please": where nobody has said how many come, as many do as go. Of "others for the
 * last two, the goat for example", the goat is one.
 */
export function asManyAsGo(
  after: ClipsAfter,
  { acts, said, spoken }: Latest,
  stories: Story[],
): ClipsAfter {
  if (acts.length > 0 && acts.every((act) => act === 'others')) {
    const replaced = withChangedReplaced(after, stories)
    if (replaced !== after) return replaced
    const going = goingIn(after, stories)
    if (going > 0 && comingIn(after, stories) === 0)
      return { ...after, added: Math.max(going, spoken.isOfSome ? spoken.count : 0) }
  }
  const there = stories.reduce((sum, { clips }) => sum + clips.length, 0)
  const isAnyLeft = after.stories.some(
    ({ shapes }, at) => shapes.length > 0 && stories[at]!.clips.length > 0,
  )
  const isCounted = said.passages.some(({ mark }) => mark === 'further' || mark === 'count')
  if (!acts.includes('others') || isCounted) return after
  const lacking = (othersCounted(said.text) ?? goingIn(after, stories)) - comingIn(after, stories)
  const isOfAny = speaksOfOthers(said.text) || namesAmong(said)
  // What is named may have been counted beside those that come, and is one of them.
  const isNaming = said.passages.some(({ mark }) => mark === 'wanted')
  if (goingIn(after, stories) > 0 && isOfAny && (lacking > 0 || (lacking < 0 && isNaming)))
    return { ...after, added: Math.max(0, after.added + lacking) }
  if (after.added === 0 || isAnyLeft) return after
  return { ...after, added: after.added + Math.max(0, there - comingIn(after, stories)) }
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
