import type { KnownStory, Outcome } from '@kavrix/request-reader'

import {
  countNamed,
  isOnlyMood,
  type MarkedPassage,
  moodLackedIn,
  moodNamed,
  namesKind,
  type Reading,
  sharesIn,
  themeIn,
  topicPhraseOf,
  wantsAdvice,
} from '../../../../requests/index.ts'
import type { ToldStory } from '../../../../runs/brief.ts'
import type { Facts } from '../../facts.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import { isTold, untold } from '../there/planned.ts'
import { isUntold, type Story } from '../there/stories-known.ts'
import { isOf, storiesNamed } from './stories-named.ts'

const isWanted = ({ mark }: MarkedPassage): boolean => mark === 'wanted'

/** So few letters between two marks belong to one thing: "my grandmother baking bread" */
const NEAR = 12

/** What a text names from the first to the last of these */
export function together(text: string, passages: MarkedPassage[]): string[] {
  const [first, ...others] = passages
  if (!first) return []
  const last = others.reduce(
    (before, each) => (each.start - before.start - before.text.length <= NEAR ? each : before),
    first,
  )
  // "Tender moments" are marked as "tender ones".
  return [text.slice(first.start, last.start) + last.text]
}

/** Whether a story tells all that these words name */
export function isToldBy(words: string, { said, topic = '' }: KnownStory): boolean {
  const stems = tellingIn(words)
  const told = new Set(tellingIn(`${said} ${topic}`))
  return stems.length > 0 && stems.every((stem) => told.has(stem))
}

/** "Five, the funniest ones" tells of all of them, and "one of them funny" of one. */
const isCounted = ({ start }: MarkedPassage, { passages }: Reading): boolean =>
  passages.some(
    ({ mark, start: from, text }) =>
      mark === 'some' && from < start && start - from - text.length <= NEAR,
  )

/** "2 kitchen tips" are two stories, and "2 about the lake" are often one. */
function timesWanted({ text }: MarkedPassage, { passages }: Reading): number {
  const { count = 1 } = sharesIn(passages).find(({ phrase }) => phrase === text) ?? {}
  return namesKind(topicPhraseOf(text)) ? Math.max(1, Math.round(count)) : 1
}

const isOfAll = (name: string): boolean => isOnlyMood(name) || wantsAdvice(name)

const BETWEEN_THINGS = /,? and (?=\S)|, (?=\S)/g

/** "His opinion on the bridge, when he retires": as many things as clips are wanted, each by itself */
function withEachThing(said: Reading, count: number): Reading {
  const partsOf = (each: MarkedPassage): MarkedPassage[] => {
    if (!isWanted(each)) return [each]
    const breaks = [...each.text.matchAll(BETWEEN_THINGS)]
    const starts = [0, ...breaks.map(({ 0: words, index }) => index + words.length)]
    return starts.map((start, at) => ({
      ...each,
      start: each.start + start,
      text: each.text.slice(start, breaks[at]?.index),
    }))
  }
  const passages = said.passages.flatMap(partsOf)
  const things = passages.filter(isWanted)
  const isOfEach = things.length === count && things.every(({ text }) => tellingIn(text).length > 0)
  return isOfEach ? { ...said, passages } : said
}

/** "This one isn't funny, make another one": what a clip lacks, the one in its place is to be. */
function withLacked(said: Reading): Reading {
  const { text, passages } = said
  const lacked = moodLackedIn(text)
  if (!lacked || passages.some(isWanted)) return said
  const start = text.indexOf(lacked)
  const wanted = { mark: 'wanted' as const, text: moodNamed(lacked), start }
  return { ...said, passages: [...passages, { ...wanted, likelihood: 1, contrary: 0 }] }
}

/** What a message marks beside the names that stories have already; those that are wanted more often are there for each further one. */
function leftOf(said: Reading, names: MarkedPassage[]): MarkedPassage[] {
  return said.passages.flatMap((each, at, all) => {
    const next = all[at + 1]
    const isOfNamed = next && names.includes(next) && timesWanted(next, said) > 1
    if (!isWanted(each)) return isOfNamed ? [] : [each]
    const times = names.filter((name) => name === each).length
    const missing = times === 0 ? 1 : Math.max(0, timesWanted(each, said) - times)
    return Array<MarkedPassage>(missing).fill(each)
  })
}

/**
 * The stories with what a message calls those of which it wants a first clip, what becomes of each, and what it says
 * beside that.
 */
export function withNames(
  message: Reading,
  found: Outcome,
  stories: Story[],
  facts: Facts,
): { stories: Story[]; after: Outcome; left: Reading } {
  const first = stories.filter((each, at) => isUntold(each) && found.stories[at]!.shapes.length > 0)
  const said = withEachThing(withLacked(message), first.length + found.added)
  const wanted = said.passages.filter((each) => isWanted(each) && tellingIn(each.text).length > 0)
  const theme = themeIn(said)
  const like = wanted.filter((each) => isOfAll(each.text) && !isCounted(each, said))
  const ofAll = theme ? [...like, theme] : like
  const [liked] = like.length > 1 ? together(said.text, like) : like.map(({ text }) => text)
  const kind = theme ? [liked, theme.text].filter(Boolean).join(' about ') : liked
  const named = wanted
    .filter((each) => !ofAll.includes(each))
    .flatMap((each) => Array<MarkedPassage>(timesWanted(each, said)).fill(each))
  const count = Math.max(0, first.length - named.length)
  const kinds = kind ? Array.from({ length: count }, () => ({ ...ofAll[0]!, text: kind })) : []
  const { after, names } = storiesNamed([...named, ...kinds], found, stories, facts)
  const own = [...names.values()]
  const left = leftOf(said, own)
  return {
    after,
    stories: stories.map((story) => {
      const name = names.get(story)
      if (!name || (kinds.includes(name) && !isOf(name.text, story, facts))) return story
      return { ...story, whole: { ...story.whole!, topics: [topicPhraseOf(name.text)] } }
    }),
    left: {
      ...said,
      // What all of them are about is no thing by itself.
      passages: theme
        ? left.flatMap((each) =>
            each === theme ? { ...each, text: kind! } : ofAll.includes(each) ? [] : each,
          )
        : left,
    },
  }
}

/** Whoever keeps the ferry wants no clip of it. */
const isKnown = (words: string, stories: Story[]): boolean =>
  stories.some((story) => !isUntold(story) && isToldBy(words, story.known))

/** What each of so many new clips is to be about, as far as a message names it */
function topicsOfNew(
  { text, passages }: Reading,
  count: number,
  stories: Story[],
  isOfOne: boolean,
): (string | undefined)[] {
  // What a plan has already, nobody wants once more: "the demo, plus three others".
  const planned = stories.filter((story) => story.clips.length === 0 && story.planned.length > 0)
  const wanted = passages.filter(
    (each) =>
      isWanted(each) &&
      tellingIn(each.text).length > 0 &&
      !planned.some(({ known }) => isToldBy(each.text, known)),
  )
  const unknown = wanted.filter((each) => !isKnown(each.text, stories))
  const named = wanted.length > count && unknown.length > 0 ? unknown : wanted
  const shares = sharesIn(passages.filter((each) => !isWanted(each) || named.includes(each)))
  const phrases =
    named.length > count
      ? count === 1
        ? together(text, named)
        : named.slice(0, count).map((each) => each.text)
      : named.flatMap((each) => {
          const own = shares.find(({ phrase }) => phrase === each.text)?.count ?? 1
          // "Two more about bread", but not "two more, one of them about bread"
          const isOnly =
            isOfOne &&
            named.length === 1 &&
            passages.some(isCount) &&
            !passages.some(({ mark }) => mark === 'some')
          const times = isOnly ? count : Math.max(1, Math.round(own))
          return Array<string>(times).fill(each.text)
        })
  return Array.from({ length: count }, (_, at) => {
    const phrase = phrases[at]
    return phrase === undefined ? undefined : topicPhraseOf(phrase)
  })
}

/** "Two more about bread" */
const isCount = ({ mark, text }: MarkedPassage): boolean =>
  (mark === 'further' || mark === 'count' || mark === 'some') && (countNamed(text) ?? 0) > 1

/** The new clips that a message wants; one about a planned story that was to go is about just that one. */
export function newStories(
  /** Without the names of the stories that it wants already */
  said: Reading,
  after: Outcome,
  stories: Story[],
  whole = said,
  /** What those are like to which they are likened */
  likened?: string,
): ToldStory[] {
  const isOfOne = themeIn(whole) !== undefined || whole.passages.filter(isWanted).length < 2
  const dropped = stories.filter((_, at) => after.stories[at]!.shapes.length === 0)
  // What takes the place of a funny one is to be funny.
  const kinds = dropped.flatMap(({ planned }) =>
    planned.flatMap(({ told }) => told?.topics?.find(namesKind) ?? []),
  )
  return topicsOfNew(said, after.added, stories, isOfOne).map((named) => {
    const own = named && dropped.find(({ known }) => isToldBy(named, known))
    const planned = own ? own.planned.flatMap(({ told }) => told ?? []) : []
    return planned.find(isTold) ?? untold(named ?? likened ?? kinds.shift())
  })
}
