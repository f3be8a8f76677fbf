import { kindsWanted, STORY_KINDS, type StoryKind } from '@kavrix/request-reader'

const USEFUL = STORY_KINDS.indexOf('useful')

/** Whether a story tells something to make use of; nothing where nobody knows */
export const isUseful = (kinds?: Float32Array): boolean | undefined =>
  kinds?.[USEFUL] === undefined ? undefined : kinds[USEFUL] > 0

const KINDS = ['funny', 'sad', 'touching', 'useful', 'exciting']

/** What is nearly as much so as anything else tells of a story, too. */
const NEARLY = 0.7

/** What a story is most of all, in words by which others of its kind are found: "funny and touching" */
export function kindNamed(kinds: Float32Array): string | undefined {
  const values = KINDS.map((_, at) => kinds[at] ?? 0)
  const most = Math.max(...values)
  const named = KINDS.filter((_, at) => values[at]! >= NEARLY * most)
  return most > 0 ? named.join(' and ') : undefined
}

const USUAL = 2
/** A welcome is mostly told with a joke, but nobody wants to see it. */
const INTEREST_IN_JOKES = 1 / 4
/** There are always some that are liked best, and none of the others is lost. */
const LEAST = 0.1
/** As much as a story that says what somebody asks for */
const WORTH_OF_KIND = 2.5

/** How well a story meets what somebody asks for, by how much of each kind it is, and by how much viewers like what it tells */
export type Taste = (kinds: Float32Array, interest: number) => number

const metBy = (wanted: StoryKind[], own: Float32Array): number =>
  wanted.reduce((sum, kind) => sum + (own[STORY_KINDS.indexOf(kind)] ?? 0), 0) / wanted.length

/** How much a story is as somebody says, "touching"; nothing where that names no kind, or nobody knows the story's */
export function likenessTo(like: string, kinds?: Float32Array): number | undefined {
  const wanted = kindsWanted(like)
  return kinds?.length && wanted.length > 0 ? metBy(wanted, kinds) : undefined
}

/** Whatever useful things are called, a story that is told is the opposite of one. */
export const wordingOf = (words: string): string =>
  kindsWanted(words).join() === 'useful' ? 'the best tips' : words

/** What somebody likes who asks for it in such words; nothing where they mean no kind of story */
export function tasteFor(words: string): Taste | undefined {
  const wanted = kindsWanted(words)
  if (wanted.length === 0) return undefined
  const jokes = wanted.includes('funny') ? INTEREST_IN_JOKES / wanted.length : 0
  return (kinds, interest) =>
    WORTH_OF_KIND * Math.max(LEAST, USUAL + metBy(wanted, kinds) + jokes * interest)
}
