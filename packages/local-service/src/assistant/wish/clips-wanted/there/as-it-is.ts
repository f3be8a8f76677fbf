import type { Outcome, StoryAfter } from '@kavrix/request-reader'

import type { Clip, Story } from './stories-known.ts'

/** All as it is there, or planned */
export const asPlanned = (stories: Story[]): Outcome => ({
  stories: stories.map(({ known: { planned, isPlannedCut } }) => ({
    shapes: planned,
    extent: isPlannedCut ? 'planned' : 'same',
  })),
  added: 0,
})

/** The same, but for some clips that are there, which stay whatever a plan would make of them */
export const withThere = (stories: Story[], isMeant: (clip: Clip) => boolean): Outcome => {
  const { added, stories: planned } = asPlanned(stories)
  const after = planned.map((each, at): StoryAfter => {
    const { clips, known } = stories[at]!
    return clips.some(isMeant) ? { shapes: known.there, extent: 'same' } : each
  })
  return { added, stories: after }
}

/** Whether all stays as it is there, or planned */
export const isAsBefore = ({ stories: after, added }: Outcome, stories: Story[]): boolean =>
  added === 0 &&
  after.every(({ shapes, extent }, at) => {
    const { planned, isPlannedCut } = stories[at]!.known
    const isAsLong = extent === 'planned' || (extent === 'same' && !isPlannedCut)
    const isAsShaped =
      shapes.length === planned.length && shapes.every((each) => planned.includes(each))
    return isAsLong && isAsShaped
  })
