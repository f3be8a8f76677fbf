/*
 * Checks shiftItems on whole rows: transitions kept, the main row left alone, and how far blocking
 * items are pushed.
 */
import { expect, test } from 'vitest'

import { crossFade, image, layoutOf, project, seconds, text, video } from '../../test-projects.ts'
import { shiftItems } from './shift-items.ts'

test('neighbours that move together keep their transition, and the main row stays', () => {
  const before = project({
    main: [video('film', 0, 9)],
    over: [image('a', 0, 2, { transitionOut: crossFade(0.5) }), image('b', 2, 2)],
  })
  const { project: after, dropped } = shiftItems(before, ['film', 'a', 'b'], seconds(1))
  expect(layoutOf(after)).toEqual({ main: 'film 0–9', over: 'a 1–3, b 3–5' })
  expect(after.timeline.layers[1]!.clips[0]).toHaveProperty('transitionOut')
  expect(dropped).toEqual([])
})

test('what is in the way is pushed past every moved item, and no further', () => {
  const row = [
    text('a', 0, 1),
    text('b', 1.5, 1),
    text('x', 3, 1),
    text('y', 5, 1),
    text('z', 9, 1),
  ]
  // x at 3 meets a and goes to 4, where it still meets b at 4.5, so it ends up at 5.5; y follows
  // at 6.5, and z at 9 is out of reach.
  const { project: after } = shiftItems(project({ row }), ['a', 'b'], seconds(3))
  expect(layoutOf(after).row).toBe('a 3–4, b 4.5–5.5, x 5.5–6.5, y 6.5–7.5, z 9–10')
})
