import type { Outcome } from '@kavrix/request-reader'

import type { Story } from './stories-known.ts'

/** All as it is there, or planned */
export const asPlanned = (stories: Story[]): Outcome => ({
  stories: stories.map(({ known: { planned, isPlannedCut } }) => ({
    shapes: planned,
    extent: isPlannedCut ? 'planned' : 'same',
  })),
  added: 0,
})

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
