/*
 * Checks the shape new clips get: first from what a message says of them or of other clips, then
 * from what most clips that are there have.
 */
import type { Aspect } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { changedWish } from '../../message/changed-wish.ts'
import { clipsShowing } from '../../testing/clips-showing.ts'
import { BAKERS, finishedClips } from '../../testing/finished-clips.ts'
import { shapeUsual, withShapeOfNew } from './shape-of-new.ts'

const { made, facts } = finishedClips(BAKERS)

test.each([
  ['I would love the story of the van. And the ring one wide too', '9:16'],
  ['One more about the van, wide', '16:9'],
])('%j makes a clip of the shape that is said of it', (text, shape) => {
  const { latest } = changedWish(made, text, facts)
  const said = { latest: latest!, wish: made, there: made }
  // The entry starts out as 16:9, so the first message passes only if that is overwritten: its
  // "wide" belongs to the ring.
  const { known } = withShapeOfNew([{ becomes: 'new', aspect: '16:9' }], said, facts)
  expect(known[0]!.aspect).toBe(shape)
})

test('versions that were wanted beside others have no say in what is usual, and those that took their place do', () => {
  const shown = clipsShowing({
    ring: [0, 3],
    roof: [4, 6],
    'wide ring': [0, 3],
    'wide roof': [4, 6],
  })
  const thereAs = (clips: string[], before: string[][]) => {
    const shapes = clips.map((id): Aspect => (id.startsWith('wide') ? '16:9' : '9:16'))
    const results = { ...shown.facts.resultsOf(clips), shapes }
    return { ...shown.made, made: clips, results, sets: before }
  }
  const first = ['ring', 'roof']
  const all = [...first, 'wide ring', 'wide roof']
  const usualOf = (clips: string[], before: string[][]) =>
    shapeUsual([], thereAs(clips, before), shown.facts)
  // Both wide clips joined a set that still held their upright versions, so only ring and roof
  // count.
  expect(usualOf(all, [first])).toBe('9:16')
  // Two of three clips are wide, but both still count as further versions though the upright roof
  // is gone, which leaves the ring to decide.
  expect(usualOf(['ring', 'wide ring', 'wide roof'], [first, all])).toBe('9:16')
  // No upright clip stayed when the wide ones came, so these are replacements and both count.
  expect(usualOf(['wide ring', 'wide roof'], [first])).toBe('16:9')
})
