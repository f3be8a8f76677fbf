import type { ClipsAfter, Outcome, Shape, StoryAfter } from '@kavrix/request-reader'

import { filled, REPLIES } from '../../../replies.ts'
import type { Facts } from '../../facts.ts'
import type { OtherWay } from '../../offer.ts'
import type { Story } from '../there/stories-known.ts'

const { ways } = REPLIES.buttons

/** One that is less likely than this is mostly not meant. */
const MOST_LACK = 2.2
const MOST_WAYS = 3
const MOST_TITLES = 2

const areSame = (one: Shape[], other: Shape[]): boolean =>
  one.length === other.length && one.every((shape) => other.includes(shape))

const isSame = (one: StoryAfter, other: StoryAfter): boolean =>
  areSame(one.shapes, other.shapes) && (one.extent === other.extent || one.shapes.length === 0)

function titleOf({ clips, planned, whole }: Story, facts: Facts): string {
  const told = planned.find((each) => each.told?.title)?.told
  return clips[0]
    ? facts.resultsOf([clips[0].projectId]).titles[0]!
    : told?.title || (whole ? facts.titleWithin(whole) : '')
}

/** What somebody may say of one story to have it the other way */
function wayOfStory(
  { clips, known }: Story,
  taken: StoryAfter,
  other: StoryAfter,
): string | undefined {
  const there = clips.map(({ shape }) => shape)
  const isThere = there.length > 0
  if (other.shapes.length === 0) return isThere ? ways.out : ways.without
  if (taken.shapes.length === 0) return isThere ? ways.stays : ways.too
  const isAsItIs = ({ shapes, extent }: StoryAfter): boolean =>
    areSame(shapes, isThere ? there : known.planned) && (extent === 'same' || extent === 'planned')
  if (isAsItIs(other)) return isThere && !isAsItIs(taken) ? ways.asBefore : undefined
  // Nobody can tell in a few words which shape is meant; whether an old one stays is asked of every plan.
  if (!areSame(taken.shapes, other.shapes)) return undefined
  return isAsItIs(taken) ? ways[other.extent as 'shorter' | 'longer'] : undefined
}

const listed = (titles: string[]): string =>
  new Intl.ListFormat('en').format(titles.map((title) => `“${title}”`))

/** How a button tells in what another outcome differs from the one that is taken; nothing where that takes too long */
function labelOf(
  taken: Outcome,
  other: Outcome,
  stories: Story[],
  facts: Facts,
): string | undefined {
  const places = [...stories.keys()].filter((at) => !isSame(taken.stories[at]!, other.stories[at]!))
  const step = other.added - taken.added
  if (places.length === 0) return { 1: ways.more, [-1]: ways.fewer }[step]
  if (step !== 0) return undefined
  const texts = places.map((at) => wayOfStory(stories[at]!, taken.stories[at]!, other.stories[at]!))
  const titles = places.map((at) => titleOf(stories[at]!, facts))
  const [text] = texts
  if (!text || titles.includes('')) return undefined
  if (texts.every((each) => each === text)) {
    return titles.length > MOST_TITLES ? undefined : filled(text, { titles: listed(titles) })
  }
  const isSwap = texts.length === 2 && texts.includes(ways.too) && texts.includes(ways.without)
  if (!isSwap) return undefined
  const [coming, gone] = text === ways.too ? titles : titles.toReversed()
  return filled(ways.swapped, { titles: listed([coming!]), gone: listed([gone!]) })
}

/** The likeliest of all that a message may mean beside what it is taken for */
export function otherWaysOf(after: ClipsAfter, stories: Story[], facts: Facts): OtherWay[] {
  const found: OtherWay[] = []
  for (const { lack, ...outcome } of after.others) {
    if (lack > MOST_LACK || found.length === MOST_WAYS) break
    const label = labelOf(after, outcome, stories, facts)
    if (label && found.every((each) => each.label !== label)) found.push({ label, outcome })
  }
  return found
}
