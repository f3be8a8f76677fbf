/*
 * Checks that an older version does not push out a clip that was changed by hand since. `withText`
 * reads each message against the same set of two clips, and only the record of changes by hand
 * differs between the tests.
 */
import { expect, test } from 'vitest'

import type { Facts } from '../facts.ts'
import { clipsShowing } from '../testing/clips-showing.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'
import { arranged } from './arranged.ts'

const { made, facts } = clipsShowing({
  wide: [0, 3],
  ring: [0, 3],
  'long roof': [4, 6],
  roof: [4, 5],
})
/** The ring was wide and the roof longer before. What was changed by hand stands behind the clip that has it. */
const factsWith = (work: Record<string, string>): Facts => ({
  ...facts,
  ownWorkIn: (id) => work[id],
  resultsOf: (ids) => ({
    ...facts.resultsOf(ids),
    shapes: ids.map((id) => (id === 'wide' ? '16:9' : '9:16')),
  }),
})
/**
 * The ring and the roof are what is there now; the earlier set and the successors tell which older
 * clip each one came from.
 */
const THERE: Wish = {
  ...arranged(made, ['ring', 'roof'], facts),
  isArranged: undefined,
  sets: [['wide', 'long roof']],
  successors: { wide: 'ring', 'long roof': 'roof' },
  newest: [],
}

/** The clips that there are then, or what a plan does with each */
function after(text: string, work: Record<string, string>): string[] {
  const next = withText(THERE, text, factsWith(work))
  if (next.isArranged) return next.made!
  return (next.clips ?? []).map(
    ({ projectId, becomes, aspect = next.aspect }) =>
      `${projectId} ${becomes}${becomes === 'changed' ? ` ${aspect}` : ''}`,
  )
}

// The old ring differs in shape alone, so the present one is planned to become 16:9. The old roof
// has the same shape but another length, so it returns beside the present one.
test.each([
  ['make the ring one wide', ['ring changed 16:9', 'roof kept']],
  ['the ring one back to wide please', ['ring changed 16:9', 'roof kept']],
  ['put the roof one back how it was', ['ring', 'long roof', 'roof']],
  ['the long roof one back instead of the short one', ['ring', 'long roof', 'roof']],
])('what was changed by hand since is in the clip that there is after %j', (text, left) => {
  expect(after(text, { ring: 'ring/2', roof: 'roof/2' })).toEqual(left)
})

test.each([
  ['none was changed', {}],
  [
    'the old ones were changed before others were made of them',
    { wide: 'a', ring: 'a', 'long roof': 'b', roof: 'b' },
  ],
])('an older version comes back in the place of a clip where %s', (_, work) => {
  // With no changes, or the same ones in both versions, nothing would be lost, so the older clip
  // takes the place of the newer.
  expect(after('make the ring one wide', work)).toEqual(['wide', 'roof'])
  expect(after('put the roof one back how it was', work)).toEqual(['ring', 'long roof'])
})
