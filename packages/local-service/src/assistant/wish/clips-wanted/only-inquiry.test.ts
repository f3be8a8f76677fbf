/*
 * Sends messages through withText against three finished clips to tell questions from orders: a
 * question leaves the clips as they are and opens no plan, even where it names a shape or a
 * length, while a wish put as a question opens a changed one.
 */
import { expect, test } from 'vitest'

import { clipsShowing } from '../testing/clips-showing.ts'
import { withText } from '../text-wish.ts'

const { made: there, facts } = clipsShowing({ ring: [0, 3], roof: [4, 6], trumpet: [7, 8] })

test.each([
  'where is the wide ring?',
  'where is the ring one?',
  'which one is the ring?',
  'do i still have the ring one somewhere?',
  'is the ring one wide?',
  'why is the ring one upright?',
  'what happened to the roof one?',
  'did you make the ring one wide?',
  'was the ring one 30 seconds?',
])('%j is answered, and changes nothing', (text) => {
  const { isArranged, made, open, latest } = withText(there, text, facts)
  // toEqual passes over undefined properties, so isArranged and open must be undefined here.
  expect({ isArranged, made, open }).toEqual({ made: there.made })
  expect(latest!.acts).not.toContain('chat')
})

test.each([
  'where is the roof one?',
  'where did the roof clip go??',
  'hey, what happened to the one about the roof?',
  'is the roof one gone',
])('%j only asks after a clip that went', (text) => {
  const made = ['ring', 'trumpet']
  // The roof clip is out of what is made but still in the former set, which askedFor has to point
  // to.
  const left = { ...there, made, results: facts.resultsOf(made), sets: [there.made!] }
  const { isArranged, made: after, open, latest } = withText(left, text, facts)
  expect({ isArranged, after, open }).toEqual({ after: made })
  expect(latest!.askedFor).toEqual({ id: 'roof', set: there.made })
})

test.each([
  'can the ring one be wide?',
  'is it possible to have the ring one wide?',
  'what about a wide ring one?',
])('%j is an order', (text) => {
  const { clips, open } = withText(there, text, facts)
  expect(open).toBe('changed')
  expect(clips).toContainEqual(expect.objectContaining({ projectId: 'ring', becomes: 'changed' }))
})
