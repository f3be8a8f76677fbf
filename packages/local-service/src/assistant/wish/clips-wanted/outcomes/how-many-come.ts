import type { ClipsAfter, StoryAfter } from '@kavrix/request-reader'

import { NUMBER_WORDS } from '../../../../english/numbers-said.ts'
import { countNamed, type Reading, shapesSaidIn } from '../../../../requests/index.ts'
import { othersCounted, speaksOfOthers } from '../../clips-spoken-of/number-words.ts'
import { isTelling } from '../../marked.ts'
import type { Latest } from '../../wish.ts'
import { isOfExtent } from '../there/planned-clips.ts'
import type { Story } from '../there/stories-known.ts'
import { asCounted, comingIn, goingIn, namedInTurn, storiesComing } from './as-counted.ts'

const REST = /\bthe (?:others?|rest)\b/i

const BESIDE = /^(?: (?:clips?|ones?))?(?:,? (?:please|pls))?,? ?(?:and|plus|&|\+)(?: also)? $/i

/** "Two more", "two more: one with the goat, and the other one is up to you"; "one more, and the oven" are two. */
export function furtherCounted({ said }: Pick<Latest, 'said'>): number | undefined {
  const { text, passages } = said
  const [further, other] = passages.filter(({ mark }) => mark === 'further')
  if (!further) return undefined
  const count = countNamed(further.text)
  const next = passages[passages.indexOf(further) + 1]
  const between = text.slice(further.start + further.text.length, next?.start)
  if (!other && count && next?.mark === 'wanted' && BESIDE.test(between)) return count + 1
  const isWhole = (count ?? 0) > 1 && REST.test(text.slice(other?.start))
  return !other || isWhole ? count : undefined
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
  const isOfAll =
    count &&
    countedAnew({ text, passages }) === undefined &&
    (TOTAL.test(text) || MAKING.test(text.slice(0, count.start)))
  const all = isOfAll ? countNamed(count.text) : undefined
  return all && all > staying ? all - staying : undefined
}

const FOR_EACH = new RegExp(
  String.raw`(?:^|[\s,&])(an?|\d|${NUMBER_WORDS.slice(1, 10).join('|')})(?: clip)? for (?=\p{L})`,
  'giu',
)

/** "One for Saturday and one for Sunday", but not "one for phones and one for the telly", which are shapes of the same */
function countedForEach({ text }: Reading): number | undefined {
  const counts = [...text.matchAll(FOR_EACH)].map(([, count]) => countNamed(count!) ?? 0)
  return counts.length > 1 && shapesSaidIn(text).length === 0
    ? counts.reduce((sum, count) => sum + count, 0)
    : undefined
}

const SAYING = /\b(?:let['’]?s say|say,?|make (?:that|it)|or rather|maybe|perhaps) $/i

/** "A few more, let's say three", "one more, or make that two" */
function countedAnew({ text, passages }: Pick<Reading, 'text' | 'passages'>): number | undefined {
  const last = passages.findLast(({ mark }) => mark === 'count' || mark === 'further')
  const before = text.slice(0, last?.start ?? 0)
  return last && SAYING.test(before) && /\bmore\b/i.test(before) ? countNamed(last.text) : undefined
}

/** How many new clips a message wants, as far as it tells that */
function newCounted({ acts, said }: Latest): number | undefined {
  const isOnlyMore = acts.every((act) => act === 'more')
  return (
    countedAnew(said) ??
    (isOnlyMore ? countedForEach(said) : undefined) ??
    furtherCounted({ said }) ??
    (isOnlyMore ? namedInTurn(said) : undefined)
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

const EXAMPLE = /\b(?:for (?:instance|example)|among (?:them|these|those|others))\b/i

/** "Others for the last two, one of them with the goat", "something else for both, the goat for example": of those that come, these are some. */
const namesSome = ({ text, passages }: Reading): boolean =>
  speaksOfOthers(text) ||
  EXAMPLE.test(text) ||
  passages.some(({ mark }, at) => mark === 'some' && passages[at + 1]?.mark === 'wanted')

/** "Only goats, please" wants no others for those that go, but "only new ones" does. */
const ONLY_SOME =
  /^\W*(?:only|just|nothing but)\b(?!.*\b(?:new|others?|different|else|instead|more|fresh)\b)/is

/**
 * "Can number 3 be replaced?", "others, please": where nobody has said how many come, as many do as go, or those that
 * somebody names.
 */
export function asManyAsGo(
  after: ClipsAfter,
  { acts, said, spoken }: Latest,
  stories: Story[],
): ClipsAfter {
  if (ONLY_SOME.test(said.text)) return after
  const isOnlyOthers = acts.length > 0 && acts.every((act) => act === 'others')
  const replaced = isOnlyOthers ? withChangedReplaced(after, stories) : after
  const isCounted = said.passages.some(({ mark }) => mark === 'further' || mark === 'count')
  const [going, coming] = [goingIn(after, stories), comingIn(after, stories)]
  if (replaced !== after) return replaced
  if (isOnlyOthers && going > 0 && coming === 0)
    return { ...after, added: Math.max(going, spoken.isOfSome ? spoken.count : 0) }
  if (!acts.includes('others') || isCounted) return after
  const names = said.passages.filter(({ mark, text }) => mark === 'wanted' && isTelling(text))
  const count = Math.max(othersCounted(said.text) ?? going, names.length)
  if (going > 0 && coming < count && namesSome(said))
    return { ...after, added: after.added + count - coming }
  // "Another one for it, maybe the goat": that is the one.
  if (going > 0 && coming > count && names.length > 0 && isOnlyOthers)
    return { ...after, added: Math.max(0, after.added + count - coming) }
  const there = stories.reduce((sum, { clips }) => sum + clips.length, 0)
  if (after.added === 0 || going < there) return after
  return { ...after, added: after.added + Math.max(0, there - coming) }
}
