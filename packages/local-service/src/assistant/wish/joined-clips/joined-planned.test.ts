/*
 * Runs short conversations through `planAfter` and compares the plan that comes out, written as
 * one string. In that string `+` joins the stories of one clip in the order they are shown, a
 * comma parts one clip from the next, and shape or length follows the stories. The tables start
 * from ring, roof, goat, so an expected value shows both what a message changed and what it had to
 * leave alone.
 */
import { expect, test } from 'vitest'

import { FACTS, MADE, planAfter, SINGLY, UNSEEN } from '../testing/long-clip.ts'

// A story put in place of another takes over its position: the loaf for the roof gives ring, loaf,
// goat. Removals come before additions, so dropping the last two and adding the loaf leaves ring,
// loaf. "Too long" beside a named story only drops that story; no length may turn up in the
// result.
test.each([
  ['in the long one please put the goat before the roof', 'ring + goat + roof'],
  ['the goat first in the joined one', 'goat + ring + roof'],
  ['could the long video end with the ring?', 'roof + goat + ring'],
  ['in the best-of: goat, then ring, then roof', 'goat + ring + roof'],
  ['swap the ring and the goat in the long one', 'goat + roof + ring'],
  ['reverse the order in the joined clip', 'goat + roof + ring'],
  ['the goat first in the combi', 'goat + ring + roof'],
  ['the goat first in the mix', 'goat + ring + roof'],
  ['take the roof out of the long one', 'ring + goat'],
  ['too long, drop the roof from the long one', 'ring + goat'],
  ["drop the roof from the long one, it's too long", 'ring + goat'],
  ["hm, it's still way too long for facebook. take the roof out of the long one", 'ring + goat'],
  ["the best-of shouldn't begin with the ring, start with the goat", 'goat + ring + roof'],
  ['for the long one i want roof -> goat -> ring', 'roof + goat + ring'],
  ['the goat should come right after the ring in the long one', 'ring + goat + roof'],
  ['the last two stories of the long one can go, add the loaf to it', 'ring + loaf'],
  ['put the loaf at the end of the long one please', 'ring + roof + goat + loaf'],
  ['in the long one the loaf instead of the roof', 'ring + loaf + goat'],
  ['throw out the roof part of the long one', 'ring + goat'],
  ['the long one is too long, drop the goat', 'ring + roof'],
  ['attach the loaf to the end of the long one', 'ring + roof + goat + loaf'],
  ['you left out the loaf in the long one, it comes second', 'ring + loaf + roof + goat'],
  ['trailer w/o the ring, put the loaf in instead', 'loaf + roof + goat'],
  ['redo the long one from the loaf, the goat and the ring', 'loaf + goat + ring'],
  ['the goat should open the long one, not the ring', 'goat + ring + roof'],
  ['In the long one turn them round. Everything else stays.', 'goat + roof + ring'],
])(
  '“%s” changes it alike whether it is finished, planned, or the first plan at all',
  (text, plan) => {
    // A single message has no earlier order to build on, so the long clip must already be there;
    // the next two calls order it first.
    expect(planAfter([text])).toBe(plan)
    expect(planAfter(['join the ring, the roof and the goat', text], SINGLY)).toBe(plan)
    expect(planAfter(['one video of the ring, the roof and the goat', text], UNSEEN)).toBe(plan)
  },
)

// None of these messages names the clip, so they run only after a message that plans it. Numbers
// count places in the present order: "3, 1, 2" turns ring, roof, goat into goat, ring, roof.
test.each([
  ['the other way round please', 'goat + roof + ring'],
  ['the middle one first', 'roof + ring + goat'],
  ['ring second', 'roof + ring + goat'],
  ['everything except the roof', 'ring + goat'],
  ['the order should be roof goat ring', 'roof + goat + ring'],
  ['in the order 3, 1, 2', 'goat + ring + roof'],
  ['first and last the other way round', 'goat + roof + ring'],
  ['the loaf, not the goat', 'ring + roof + loaf'],
  ['you forgot the loaf', 'ring + roof + goat + loaf'],
  [
    "you forgot the loaf, that's the one with the neighbour, it goes after the ring",
    'ring + loaf + roof + goat',
  ],
  ['too long, drop the roof', 'ring + goat'],
  ['roof out, and end on the ring. under 20 seconds', 'goat + ring up to 20 seconds'],
  ['a bit shorter', 'ring + roof + goat about 45 seconds'],
  ['for youtube', 'ring + roof + goat 16:9'],
])('where nothing else is planned, “%s” is said of it', (text, plan) => {
  expect(planAfter(['join the ring, the roof and the goat', text], SINGLY)).toBe(plan)
  expect(planAfter(['one video of the ring, the roof and the goat', text], UNSEEN)).toBe(plan)
})

// Where no joined clip is planned, `idsNear` falls back on `newest`, which is why the long one is
// listed there.
test('“the same” is one more of what was put together last', () => {
  const there = { ...MADE, newest: ['long'] }
  expect(planAfter(['the same with the loaf instead of the ring'], { there, facts: FACTS })).toBe(
    'loaf + roof + goat beside',
  )
})

// "Something else for it" keeps the goat's place and fills it with `any`, while "also in square"
// keeps the first clip and adds a second.
test.each([
  [['take the goat out of it', 'no, put it back'], 'ring + roof + goat'],
  [['the goat is boring, something else for it'], 'ring + roof + any'],
  [['the long one without the roof, and the loaf one wide'], 'loaf changed 16:9, ring + goat'],
  [['the long one also in square'], 'ring + roof + goat, ring + roof + goat 1:1'],
  [
    ['their three single clips go, and the loaf one wide'],
    'ring replaced 16:9, roof replaced 16:9, goat replaced 16:9, loaf changed 16:9, ring + roof + goat',
  ],
])('after %j, a plan beside finished clips has %s', (texts, plan) => {
  // The texts follow the joining message in one conversation, so "put it back" has a previous plan
  // to return to.
  expect(planAfter(['join the ring, the roof and the goat', ...texts], SINGLY)).toBe(plan)
})
