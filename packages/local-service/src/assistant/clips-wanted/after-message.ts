import { clipsAfter, type ClipsAfter, type StoryAfter } from '@kavrix/request-reader'

import type { Wish } from '../wish.ts'
import { isOfExtent } from './planned-clips.ts'
import type { Story } from './stories-known.ts'

/** What a network makes of a message; what an order says in full holds for a clip that an open plan already cuts. */
export function afterMessage(wish: Wish, text: string, stories: Story[]): ClipsAfter {
  const known = stories.map((story) => story.known)
  const after = clipsAfter(text, wish.talk?.texts ?? [], known, !wish.isDone)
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
