/*
 * Checks which clips a message names when it speaks of single ones beside a clip put together from
 * others: readingOf marks the words, withMentioned completes the marks, and placesOfAll turns them
 * into places counted from 0.
 */
import { expect, test } from 'vitest'

import { readingOf } from '../../../requests/index.ts'
import { placesOfAll } from '../named-clips/named-clips.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withMentioned } from './mentioned-clips.ts'
import { presentOf } from './present.ts'

const { made, facts } = finishedClips({
  ...BAKERS,
  van: ['The van broke down in the snow.', 'We sold bread out of it for a week.'],
  goat: ['We bought a goat for the orchard.', 'She ate the laundry first.'],
})

test.each([
  ['bin the single ring and van ones now', [0, 2]],
  ['the single ones can go', [0, 1, 2]],
  ['drop the originals', [0, 1, 2]],
])('beside one that was put together, “%s” names %j', (text, places) => {
  // The rule for single ones changes nothing while together is empty, so place 3 is set here.
  const plan = { ...presentOf(made, facts), together: [3] }
  const { passages } = withMentioned(readingOf(text, plan.present), plan)
  const names = passages.filter(({ mark }) => mark === 'results').map((each) => each.text)
  expect(placesOfAll(names, plan).toSorted()).toEqual(places)
})
