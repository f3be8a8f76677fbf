import type { Outcome } from '@kavrix/request-reader'

import { doOverlap, type Part } from '../../choosing/index.ts'
import {
  ordersSaidIn,
  quotedIn,
  type Reading,
  readingOf,
  topicPhraseOf,
} from '../../requests/index.ts'
import type { ToldStory } from '../../runs/brief.ts'
import { presentOf } from '../later-message/present.ts'
import { tellingIn } from '../named-clips.ts'
import { REPLIES } from '../replies.ts'
import type { Facts, Latest, Wish } from '../wish.ts'
import { partNamed, restOfStory } from './sentences-wanted.ts'
import { type Story, thereIn } from './stories-known.ts'

/** Parts of stories that have a clip, each to be a clip of its own, and what else a message orders */
export type PartsApart = { told: ToldStory[]; rest: string }

/** An order of a message, with what it names */
type Order = { text: string; named: string }

/**
 * Each order with all that it names from the first to the last word, and quotes to their end. Where a message also
 * changes clips, only its orders for new ones name anything.
 */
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
    if (!isOfMore(order)) return { text: order, named: '' }
    const own = passages.filter((each) => each.start >= start && each.start < end)
    const wanted = own.filter(({ mark }) => mark === 'wanted')
    const spans = [
      ...wanted.map((each) => ({
        start: each.start - start,
        end: each.start - start + each.text.length,
      })),
      ...quotedIn(order).map((quote) => ({ start: quote.start - 1, end: quote.end + 1 })),
    ]
    const first = Math.min(...spans.map((span) => span.start))
    const last = Math.max(...spans.map((span) => span.end))
    return { text: order, named: spans.length > 0 ? order.slice(first, last) : '' }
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

/** "The rest of that story", but not of the film */
const REST =
  /\b(?:the )?(?:rest|remainder|remaining (?:part|bit|half)|(?:other|second) half) of (?!(?:the |this |that |my |our )?(?:whole )?(?:film|video|talk|recording|interview|episode|podcast)\b)(?:(?! (?:as|in|for|please|too|separately)\b)[^.,;:!?])+/i

/** What no clip shows of the story that is named, or else of the one that came last */
function restIn({ text, named }: Order, stories: Story[], facts: Facts): ToldStory | undefined {
  const [phrase] = REST.exec(text) ?? []
  if (!phrase) return undefined
  const shown = stories.flatMap(({ clips }) =>
    clips.flatMap(({ projectId }) => facts.partsOf(projectId)),
  )
  const open = stories.flatMap((story) => {
    const rest = story.clips.length > 0 && story.whole && restOfStory(story.whole, shown, facts)
    return rest ? { story, rest } : []
  })
  const own = tellingIn(named).length > 0 ? storyNamed(named, stories, facts) : undefined
  const last = open.find(({ story }) => story.known.isNewest) ?? open[0]
  const found = own ? open.find(({ story }) => story === own) : last
  return found && { ...found.rest, topics: [phrase] }
}

/** "One more about the flood", of which there is a clip, wants no part of that. */
function isOfWhole(named: string, { known }: Story): boolean {
  const topic = tellingIn(known.topic ?? '')
  return tellingIn(named).every((stem) => topic.includes(stem))
}

function partIn(order: Order, stories: Story[], facts: Facts): ToldStory | undefined {
  const rest = restIn(order, stories, facts)
  if (rest || !order.named) return rest
  const story = storyNamed(order.named, stories, facts)
  if (!story || isOfWhole(order.named, story)) return undefined
  const part = partNamed(order.named, story.whole!, facts)
  const isQuoted = quotedIn(order.named).length > 0
  const topic = isQuoted ? REPLIES.plans.quoted : topicPhraseOf(order.named)
  return part && { ...part, topics: [topic] }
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
  const orders = ordersIn(said, wish, facts).map((order) => ({
    text: order.text,
    part: partIn(order, stories, facts),
  }))
  const told = orders.flatMap(({ part }) => part ?? [])
  const rest = orders.flatMap(({ text, part }) => (part ? [] : text)).join('')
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
