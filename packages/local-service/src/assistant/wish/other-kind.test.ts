/*
 * Sends messages to `withText` beside three clips and compares what becomes of each, and whether
 * `latest.beside` is 'edit', which tells that the whole video comes later.
 */
import { expect, test } from 'vitest'

import { clipsShowing } from './testing/clips-showing.ts'
import { withText } from './text-wish.ts'

const { made: there, facts } = clipsShowing({ ring: [0, 3], roof: [4, 6], trumpet: [7, 8] })

test.each([
  ['the roof one wide, and a teaser of the whole film', 'roof changed another joined', undefined],
  ['the roof one wide, and also the whole video with captions', 'roof changed', 'edit'],
  ['drop the roof one and make a summary too', 'roof replaced another joined', undefined],
])('%j is done for the clips, and the rest is told', (text, done, beside) => {
  const { isArranged, made = [], clips = [], latest } = withText(there, text, facts)
  // An arranged wish lists each made id as kept. Otherwise kept clips are left out and one without
  // a project reads "another", so the second row gives just "roof changed".
  const all = isArranged
    ? made.map((id) => `${id} kept`)
    : clips.flatMap(({ projectId, becomes }) =>
        becomes === 'kept' ? [] : `${projectId ?? 'another'} ${becomes}`,
      )
  expect(all.join(' ')).toBe(done)
  expect(latest?.beside).toBe(beside)
})

test('nothing is put off for praise', () => {
  const next = withText(there, 'Lovely! And a teaser of the whole film please', facts)
  expect([next.count, next.latest?.beside]).toEqual([1, undefined])
})
