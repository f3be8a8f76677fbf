import { expect, test } from 'vitest'

import { clipsShowing } from './testing/clips-showing.ts'
import { withText } from './text-wish.ts'
import type { Wish } from './wish.ts'

const { made, facts } = clipsShowing({ ring: [0, 1] })
const teaser: Wish = {
  ...made,
  goal: 'TEASER',
  request: 'A 10 second teaser',
  compilations: { ring: 'teaser' },
}

/** What a message makes of the clip that is there, and how many are made */
function doneBy(there: Wish, text: string): string {
  const { goal, count, clips = [] } = withText(there, text, facts)
  const own = clips.find(({ projectId }) => projectId === 'ring')
  return [goal, own?.isBeside ? 'beside' : own?.becomes, count].join(' ')
}

test.each([
  ['The ring story in full, as a clip of its own beside the teaser', 'CLIPS beside 1'],
  [
    'That will do as the teaser. Now make the trumpet story and the ring story as full clips',
    'CLIPS beside 2',
  ],
  ['Now the trumpet story as a full clip', 'CLIPS kept 1'],
  ['Another teaser, about the trumpet', 'CLIPS kept 1'],
])('beside a teaser, %j comes to %s', (text, done) => {
  expect(doneBy(teaser, text)).toBe(done)
})

test('of several stories in full, the one that is there in short stays, and the other one is new', () => {
  expect(doneBy(made, 'Now make the trumpet story and the ring story in full')).toBe(
    'CLIPS beside 2',
  )
})

test('a story that is to come back in full changes no clip that is there', () => {
  expect(doneBy(made, 'trumpet back, but whole story')).toBe('CLIPS kept 1')
})
