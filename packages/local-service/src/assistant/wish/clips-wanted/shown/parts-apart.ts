import type { Outcome } from '@kavrix/request-reader'

import { doOverlap, type Part } from '../../../../choosing/index.ts'
import {
  countNamed,
  type MarkedPassage,
  ordersSaidIn,
  quotedIn,
  type Reading,
  readingOf,
  topicPhraseOf,
} from '../../../../requests/index.ts'
import type { ToldStory } from '../../../../runs/brief.ts'
import { REPLIES } from '../../../replies.ts'
import { presentOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import type { Latest, Wish } from '../../wish.ts'
import { type Story, thereIn } from '../there/stories-known.ts'
import { together } from './new-stories.ts'
import { ONWARDS } from './quoted-sentences.ts'
import { leftOf, partAbout } from './sentences-wanted.ts'

/** Parts of stories that have a clip, each to be a clip of its own, and what else a message orders */
export type PartsApart = { told: ToldStory[]; rest: string }

/** What somebody wants to see in a clip: all that they say of it, and what they call it */
type Thing = { words: string; name: string }

/** An order of a message, with each thing that it names for a clip */
type Order = { text: string; things: Thing[] }

/** All that is named from the first to the last of these, and quotes with what is meant behind them */
function thingIn(text: string, passages: MarkedPassage[]): Thing[] {
  const quotes = quotedIn(text).map(({ start, end }) => {
    const [on = ''] = ONWARDS.exec(text.slice(end + 1)) ?? []
    return { start: start - 1, end: end + 1 + on.length }
  })
  const named = passages.map((each) => ({ start: each.start, end: each.start + each.text.length }))
  const spans = [...named, ...quotes]
  if (spans.length === 0) return []
  const first = Math.min(...spans.map(({ start }) => start))
  const last = Math.max(...spans.map(({ end }) => end))
  const [name = ''] = together(text, passages)
  return [
    {
      words: text.slice(first, last),
      name: quotes.length > 0 ? REPLIES.plans.quoted : topicPhraseOf(name),
    },
  ]
}

/** Two clips, "one with the pigs and one with the willow", and not one with both */
const isOfSeveral = (passages: MarkedPassage[]): boolean =>
  passages.some(({ mark, text }) => mark === 'further' && (countNamed(text) ?? 1) > 1)

/** Where a message also changes clips, only its orders for new ones name anything. */
function ordersIn({ text, acts, passages }: Reading, wish: Wish, facts: Facts): Order[] {
  const { present } = presentOf(thereIn(wish) ?? wish, facts)
  const isOfMore = (order: string): boolean => {
    const own = readingOf(order, present)
    const isOfClips = own.passages.some(({ mark }) => mark === 'results')
    return own.acts.includes('more') || (!isOfClips && acts.every((act) => act === 'more'))
  }
  let end = 0
  return ordersSaidIn(text, present).map((order) => {
    const start = end
    end += order.length
    if (!isOfMore(order)) return { text: order, things: [] }
    const own = passages
      .filter((each) => each.start >= start && each.start < end)
      .map((each) => ({ ...each, start: each.start - start }))
    const wanted = own.filter(({ mark }) => mark === 'wanted')
    const things = isOfSeveral(own)
      ? wanted.map((each) => ({ words: each.text, name: topicPhraseOf(each.text) }))
      : thingIn(order, wanted)
    return { text: order, things }
  })
}

/** What somebody names is surely told by a story that is so much nearer to it than any without a clip. */
const SURELY = { least: 2.4, nearer: 2.4 }
/** Words that are said tell more than what they may mean. */
const WORTH_OF_WORDS = 4

/** How much each story has to do with some words; nothing while that is being looked for */
function worthsOf(words: string, stories: Story[], facts: Facts): number[] | undefined {
  const near = stories.map(({ whole }) => (whole ? facts.nearnessOf([words], [whole]) : {}))
  if (near.includes(undefined)) return undefined
  const told = stories.map(({ whole }) => new Set(whole && tellingIn(facts.saidWithin(whole))))
  // A word that many stories say tells little.
  const stems = tellingIn(words).map((stem) => {
    const count = told.filter((each) => each.has(stem)).length
    return { stem, worth: 1 / Math.sqrt(Math.max(1, count)) }
  })
  const sumOf = (some: typeof stems): number => some.reduce((sum, { worth }) => sum + worth, 0)
  return told.map((said, at) => {
    const share = sumOf(stems.filter(({ stem }) => said.has(stem))) / Math.max(1, sumOf(stems))
    return (near[at]![words] ?? 0) + WORTH_OF_WORDS * share
  })
}

const isOfSame = (one: Part, other: Part): boolean =>
  one.mediaId === other.mediaId && doOverlap(one, other)

const hasClip = ({ clips, planned }: Story): boolean => clips.length + planned.length > 0

/** The story with a clip that somebody surely speaks of; nothing where it may as well be another one */
function storyNamed(words: string, stories: Story[], facts: Facts): Story | undefined {
  const worths = worthsOf(words, stories, facts)
  if (!worths) return undefined
  const most = (isOfClips: boolean): number =>
    Math.max(0, ...stories.flatMap((each, at) => (hasClip(each) === isOfClips ? worths[at]! : [])))
  const likeliest = most(true)
  if (likeliest < SURELY.least || likeliest < most(false) + SURELY.nearer) return undefined
  return stories.find((each, at) => hasClip(each) && worths[at] === likeliest)
}

const shownBy = (stories: Story[], facts: Facts): Part[] =>
  stories.flatMap(({ clips }) => clips.flatMap(({ projectId }) => facts.partsOf(projectId)))

/** "The rest of that story", but not of the film */
const REST =
  /\b(?:the )?(?:rest|remainder|remaining (?:part|bit|half)|(?:other|second) half) of (?!(?:the |this |that |my |our )?(?:whole )?(?:film|video|talk|recording|interview|episode|podcast)\b)(?:(?! (?:as|in|for|please|too|separately)\b)[^.,;:!?])+/i

/** What no clip shows of the story that is named, or else of the one that came last */
function restIn({ text, things }: Order, stories: Story[], facts: Facts): ToldStory | undefined {
  const [phrase] = REST.exec(text) ?? []
  if (!phrase) return undefined
  const shown = shownBy(stories, facts)
  const open = stories.flatMap((story) => {
    const rest = story.clips.length > 0 && story.whole && leftOf(story.whole, shown, facts)
    return rest ? { story, rest } : []
  })
  const [named] = things
  const own =
    named && tellingIn(named.words).length > 0 ? storyNamed(named.words, stories, facts) : undefined
  const last = open.find(({ story }) => story.known.isNewest) ?? open[0]
  const found = own ? open.find(({ story }) => story === own) : last
  return found && { ...found.rest, topics: [phrase] }
}

/** With less left of its story, there is no other clip in it. */
const LEAST_LEFT_MS = 6_000

/** "One more about the flood" names all that the clip of it is about. */
function isOfWhole(named: string, { known }: Story): boolean {
  const topic = tellingIn(known.topic ?? '')
  return tellingIn(named).every((stem) => topic.includes(stem))
}

function partNamed({ words, name }: Thing, stories: Story[], facts: Facts): ToldStory | undefined {
  const story = storyNamed(words, stories, facts)
  if (!story) return undefined
  const isWhole = isOfWhole(words, story)
  const part = isWhole
    ? leftOf(story.whole!, shownBy(stories, facts), facts)
    : partAbout(words, story.whole!, facts)
  if (isWhole && part && part.endMs - part.startMs < LEAST_LEFT_MS) return undefined
  return part && { ...part, topics: [name] }
}

/** What an order wants of told stories, and what it wants beside that */
function partsIn(order: Order, stories: Story[], facts: Facts): PartsApart {
  const rest = restIn(order, stories, facts)
  if (rest) return { told: [rest], rest: '' }
  const parts = order.things.map((thing) => partNamed(thing, stories, facts))
  const told = parts.flatMap((part) => part ?? [])
  if (told.length === 0) return { told, rest: order.text }
  const others = order.things.filter((_, at) => !parts[at])
  return { told, rest: others.map(({ words }) => `One more clip: ${words}. `).join('') }
}

/**
 * What of the stories that have a clip a message wants as a clip of its own; nothing where it orders none, or
 * names what no clip tells of.
 */
export function partsApart(
  { acts, said }: Latest,
  wish: Wish,
  stories: Story[],
  facts: Facts,
): PartsApart | undefined {
  if (!acts.includes('more')) return undefined
  const orders = ordersIn(said, wish, facts).map((order) => partsIn(order, stories, facts))
  const told = orders.flatMap((each) => each.told)
  const rest = orders.map((each) => each.rest).join('')
  return told.length > 0 ? { told, rest: rest.trim() } : undefined
}

/** Whoever wants a part again that a plan has told corrects that one. */
export const withoutTold = (after: Outcome, stories: Story[], told: ToldStory[]): Outcome => ({
  ...after,
  stories: after.stories.map((story, at) => {
    const isAgain = stories[at]!.planned.some(
      ({ clip, told: own }) => clip.isAsLong && own && told.some((each) => isOfSame(each, own)),
    )
    return isAgain ? { ...story, shapes: [] } : story
  }),
})
