import { expect, test } from 'vitest'

import { clipsShowing } from '../testing/clips-showing.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'
import { compilationsAfter } from './compilations-named.ts'

const { made, facts } = clipsShowing({ ring: [0, 3], roof: [4, 6], trumpet: [7, 8] })
const there: Wish = { ...made, compilations: { roof: 'teaser' } }

test.each([
  ['Make the teaser square', ['roof']],
  ['Our short teaser should be wide', ['roof']],
  ['Trailer also in square', ['roof']],
  ['Make the first one square', ['ring']],
])('%j changes %j', (text, changed) => {
  const { clips = [] } = withText(there, text, facts)
  expect(
    clips.flatMap(({ projectId, becomes }) => (becomes === 'changed' ? projectId : [])),
  ).toEqual(changed)
})

test('a further teaser is none that is there', () => {
  const { clips = [] } = withText(there, 'One more teaser of the whole film', facts)
  expect(clips.map(({ becomes }) => becomes)).toEqual(['kept', 'kept', 'kept', 'joined'])
})

test('what comes in the place of a teaser is called so, and nothing that is made of other clips', () => {
  expect(compilationsAfter(there, ['wide', 'new'], { roof: 'wide', ring: 'new' })).toEqual({
    roof: 'teaser',
    wide: 'teaser',
  })
})
