import { clipsAfter, type ClipsAfter, type StoryAfter } from '@kavrix/request-reader'

import type { Facts, Wish } from '../wish.ts'
import { knownBy } from './known-stories.ts'
import { isOfExtent } from './planned-clips.ts'
import type { Story } from './stories-known.ts'

/**
 * What a network makes of a message; what an order says in full holds for a clip that an open plan already cuts.
 * Whoever wants more gets some. Nothing while it is being looked for what the message speaks of.
 */
export function afterMessage(
  wish: Wish,
  text: string,
  stories: Story[],
  facts: Facts,
  isMore: boolean,
): ClipsAfter | undefined {
  const before = wish.talk?.texts ?? []
  const known = knownBy(stories, text, before, facts)
  if (!known) return undefined
  const likeliest = clipsAfter(text, before, known, !wish.isDone)
  const after =
    isMore && isAsBefore(likeliest, stories)
      ? clipsAfter(text, before, known, !wish.isDone, true)
      : likeliest
  if (!after.stories.some(({ extent }) => extent === 'planned')) return after
  const withoutPlan = known.map((each) => ({ ...each, planned: each.there, isPlannedCut: false }))
  const alone = clipsAfter(text, [], withoutPlan, false)
  const inFull = (story: StoryAfter, at: number): StoryAfter => {
    const own = alone.stories[at]!
    return story.extent === 'planned' && isOfExtent(own) ? { ...story, extent: own.extent } : story
  }
  return { ...after, stories: after.stories.map(inFull) }
}

/** Whether all stays as it is there, or planned */
export const isAsBefore = ({ stories: after, added }: ClipsAfter, stories: Story[]): boolean =>
  added === 0 &&
  after.every(({ shapes, extent }, at) => {
    const { planned, isPlannedCut } = stories[at]!.known
    const isAsLong = extent === 'planned' || (extent === 'same' && !isPlannedCut)
    const isAsShaped =
      shapes.length === planned.length && shapes.every((each) => planned.includes(each))
    return isAsLong && isAsShaped
  })
