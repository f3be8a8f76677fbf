/*
 * Feeds messages to withText on top of an earlier wish and checks whether clips or a single teaser
 * come out. The earlier wish is empty, a planned teaser, or the result of the message before, so
 * the later tests show what carries over: the number of clips, the shape and length of each, and
 * the finished clips that stay beside a new one.
 */
import { expect, test } from 'vitest'

import { finishedClips } from './testing/finished-clips.ts'
import { withText } from './text-wish.ts'
import type { Wish } from './wish.ts'

const { made: finished, facts } = finishedClips({ goat: ['We bought a goat.'] })
const NOTHING: Wish = { request: '', links: [] }
const TEASER: Wish = { ...NOTHING, request: 'A teaser of 15 seconds, upright', goal: 'TEASER' }

const THREE =
  'Three clips: the oven story and the van story, wide, and one upright teaser of 15 seconds'

test.each([
  [NOTHING, 'I need the oven story and the van story, and a 15 second teaser', 'CLIPS 3 -'],
  [NOTHING, 'The oven story, the van story, and also a summary of the film', 'CLIPS 3 -'],
  [NOTHING, THREE, 'CLIPS 3 -'],
  [NOTHING, 'A minute with the best of her for YouTube, and a short teaser', 'CLIPS 2 -'],
  [TEASER, THREE, 'CLIPS 3 -'],
  [TEASER, 'Leave the teaser for later and first make the oven story', 'CLIPS 1 -'],
  [TEASER, "I don't want a teaser, I want the oven story and the van story", 'CLIPS 2 -'],
  [NOTHING, 'A teaser about the oven and a bit of the van', 'CLIPS 1 -'],
  [NOTHING, 'Take the oven story and make a teaser', 'TEASER - -'],
  [TEASER, 'Not a teaser about the oven, but about the van', 'TEASER - -'],
])('of %o, %j makes %s', (earlier, text, wanted) => {
  const { goal, count, latest } = withText(earlier, text, facts)
  // A count is shown for clips alone, so a teaser reads "TEASER - -"; the last dash means that no
  // other kind was noted beside the plan.
  const clips = goal === 'CLIPS' ? count : '-'
  expect([goal, clips, latest?.beside ?? '-'].join(' ')).toBe(wanted)
})

test('a teaser beside clips is one of them, in a shape of its own', () => {
  const text = 'The oven story and the van story for YouTube, and a short teaser for Instagram'
  const { clips = [], aspect } = withText(NOTHING, text, facts)
  // Falls back on the shape of the plan where a clip has none of its own.
  const looks = clips.map((each) => [each.aspect ?? aspect, each.lasting ?? 'any'].join(' '))
  expect(looks).toEqual(['16:9 any', '16:9 any', '9:16 15 to 30 seconds'])
})

test('a teaser that is ordered beside a plan for clips is one more of them', () => {
  const plan = withText(NOTHING, 'The oven story and the van story, wide', facts)
  const next = withText(plan, 'And a short teaser for TikTok too', facts)
  const looks = next.clips?.map((each) => [each.aspect ?? next.aspect, each.lasting].join(' '))
  // An undefined length joins as an empty string, hence the space at the end of "16:9 ".
  expect(looks).toEqual(['16:9 ', '16:9 ', '9:16 15 to 30 seconds'])
  expect(next.latest?.beside).toBeUndefined()
  const longer = withText(next, 'Make the teaser 15 seconds', facts)
  expect(longer.clips?.map(({ lasting }) => lasting)).toEqual([
    undefined,
    undefined,
    'about 15 seconds',
  ])
  // Starts from next again, not from longer: three clips less the teaser leave two.
  expect(withText(next, 'No teaser after all', facts).count).toBe(2)
})

test('clips that take the place of a planned teaser have their own shape, and come beside those that are there', () => {
  // The 9:16 of the planned teaser must not pass on to the clips, which are ordered wide.
  const upright = withText({ ...TEASER, aspect: '9:16' }, `${THREE}.`, facts)
  expect(upright.aspect).toBe('16:9')
  // With a finished wish in before, the new clip joins the goat one: one kept, one new.
  const beside = { ...TEASER, before: finished }
  const next = withText(beside, 'The teaser can wait, make one more about the oven', facts)
  expect([next.goal, next.made]).toEqual(['CLIPS', ['goat']])
  expect(next.clips?.map(({ becomes }) => becomes)).toEqual(['kept', 'new'])
})
