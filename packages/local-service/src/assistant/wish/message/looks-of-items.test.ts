/*
 * Plans first messages with withText, starting from an empty wish, and reads the new clips back
 * through newClipsIn to see which look each one got. The cases cover looks said beside an item,
 * dealt out by number, or added later to one already named. The last two tests guard the count:
 * one reel stays one clip, and a huge number stops at the limit.
 */
import { expect, test } from 'vitest'

import { newClipsIn } from '../films-meant/films-of-new.ts'
import { finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'

const { facts } = finishedClips({})

// Here the order of the clips counts too: in the last row the named oven clip comes before the two
// tips.
test.each([
  [
    '2 tips for tiktok + 1 funny story for youtube (wide) pls',
    'tips upright, tips upright, funny stories wide',
  ],
  [
    '1 funny story for YouTube and 2 tips for TikTok',
    'funny stories wide, tips upright, tips upright',
  ],
  ['two square tips and one about the oven in wide', 'the oven wide, tips square, tips square'],
])('of the clips that "%s" counts, each has the shape of its kind', (text, shapes) => {
  const plan = withText({ request: '', links: [] }, text, facts)
  const told = newClipsIn(plan).map(({ told: { topics }, shape }) => `${topics![0]} ${shape}`)
  expect(told.join(', ')).toBe(shapes)
})

// In "2 upright, 1 wide (the stars)" the bracket gives wide to the stars, and the 2 upright go to
// the oven and the trumpet, which have no look yet.
test.each([
  [
    '1. the stars, 45 seconds, wide. 2. the oven, 20 seconds, upright. 3. the trumpet, upright and wide',
    ['the stars 45 wide', 'the oven 20 upright', 'the trumpet upright', 'the trumpet wide'],
  ],
  [
    'the stars (20 seconds, square), the oven (wide, whole story) and one about the trumpet, 15 s max',
    ['the stars 20 square', 'the oven wide', 'the trumpet 15 upright'],
  ],
  [
    'need: 2 funny vertical ones for reels, the stars story wide for linkedin, and the oven one square',
    ['funny stories upright', 'funny stories upright', 'the stars story wide', 'the oven square'],
  ],
  [
    'the stars, the oven and the trumpet. The last one only 10 seconds',
    ['the stars upright', 'the oven upright', 'the trumpet 10 upright'],
  ],
  ['the oven upright, and the same one wide for youtube', ['the oven upright', 'the oven wide']],
  [
    '2 clips for my mum (landscape, 45 s) and 1 for my insta, max 15s',
    [' 45 wide', ' 45 wide', ' 15 upright'],
  ],
  [
    'stars and oven upright, trumpet wide, all under 20 seconds',
    ['stars upright', 'oven upright', 'trumpet wide'],
  ],
  [
    '3 clips: stars, oven, trumpet. 2 upright, 1 wide (the stars)',
    ['stars wide', 'oven upright', 'trumpet upright'],
  ],
  [
    '4 clips: stars, oven, trumpet, van. 2 upright, 2 square',
    ['stars upright', 'oven upright', 'trumpet square', 'van square'],
  ],
  [
    'three clips, square please. Oh and the oven one also in wide for the lobby screen',
    ['the oven square', 'the oven wide', ' square', ' square'],
  ],
  [
    'the stars, the oven, the trumpet. The oven in wide too',
    ['the stars upright', 'the oven upright', 'the oven wide', 'the trumpet upright'],
  ],
])('what "%s" says of each clip holds for that one', (text, looks) => {
  const plan = withText({ request: '', links: [] }, text, facts)
  const told = newClipsIn(plan).map(({ told: { topics }, shape }, at) => {
    // The length comes from the planned clip at the same index, so both lists have to run in the
    // same order.
    const [length = ''] = /\d+/.exec(plan.clips?.[at]?.lasting ?? '') ?? []
    // An empty topic is kept while an empty length is dropped, which is why clips without a topic
    // start with a blank, as in " 45 wide".
    return [topics?.[0] ?? '', length, shape].filter((each, part) => each || part === 0).join(' ')
  })
  // Both sides are sorted, so order is free here, but a clip too many or too few still fails.
  expect(told.toSorted()).toEqual(looks.toSorted())
})

test('one reel of several stories is one clip', () => {
  const text =
    'I need a reel of max 90 secs altogether, four guests, square, in the order they come in the film. The oven has to be last.'
  expect(newClipsIn(withText({ request: '', links: [] }, text, facts))).toHaveLength(1)
})

// The count is capped before the list gets an entry for each clip. The oven, though said last,
// still has to be among the 30.
test('nobody gets more clips than a plan has, whatever number they write', () => {
  const text = '900000000 square tips and one about the oven in wide'
  const news = newClipsIn(withText({ request: '', links: [] }, text, facts))
  expect(news).toHaveLength(30)
  expect(news.filter(({ shape }) => shape === 'wide')).toHaveLength(1)
})
