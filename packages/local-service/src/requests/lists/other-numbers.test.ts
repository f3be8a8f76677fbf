/*
 * Replays a short conversation to check that hours for posting or delivery yield no plan.
 */
import { expect, test } from 'vitest'

import { converse } from '../../judged/converse.ts'

test.each([
  'post the first one at 18:00 and the second at 19:00',
  'I need the second one by 17:00',
])('“%s” orders no part of the film', (text) => {
  expect(converse(['3 clips', 'start', text]).plan).toBeUndefined()
})
