/*
 * Runs messages about a set of clips, one of which is put together from several stories, and
 * compares the resulting plan as text. The set is ring, roof, goat, loaf and long, in that order,
 * and long shows ring, roof and goat. In a plan, "+" joins the stories inside one clip and a comma
 * parts the clips that change, while words parted by spaces give the order of the list. The groups
 * differ in what a message may refer to: the joined clip's contents, its title, a story without a
 * clip, or the clips around it.
 */
import { expect, test } from 'vitest'

import type { Part } from '../../../choosing/index.ts'
import type { Facts } from '../facts.ts'
import { FACTS, MADE, planAfter, planTold, storyOf } from '../testing/long-clip.ts'
import { withText } from '../text-wish.ts'

// "Clip 5" and "the long one" are the same clip, so taking the roof out of ring + roof + goat
// leaves ring + goat. Clips that a plan leaves out stay as they are, and "beside" at the end means
// that the present version stays as well.
test.each([
  ['clip 5: goat first, then the ring. nothing else changes', 'goat + ring + roof'],
  ['put clip 4 into clip 5, right at the start', 'loaf + ring + roof + goat'],
  ['the opener the other way round', 'goat + roof + ring'],
  ['redo the long one from the new clips: loaf, goat, ring. no roof', 'loaf + goat + ring'],
  [
    'Now the loaf is missing in the long one. Throw that one away and make it anew out of clips 1, 3 and 4, in exactly that order, wide.',
    'ring + goat + loaf 16:9',
  ],
  ['same as the long one but with the loaf instead of the ring', 'loaf + roof + goat beside'],
  [
    'the clip w the ring and the goat: take the roof out, put the loaf in instead',
    'ring + loaf + goat',
  ],
  [
    'without the roof it is better after all. Take it out of the long one again, and I need the long one in wide too, for the website',
    'ring + goat, ring + goat 16:9',
  ],
  [
    'reel: roof out, and end on the ring. under 20 seconds. same again in 1:1',
    'goat + ring up to 20 seconds, goat + ring 1:1 up to 20 seconds',
  ],
  [
    'the long one again, but goat first and wide. keep the upright one',
    'goat + ring + roof 16:9 beside',
  ],
  ['in the long one the bit with the roof drags, take that out. All else is fine', 'ring + goat'],
  ['is there room for the loaf in the long one, at the end?', 'ring + roof + goat + loaf'],
  ['in 5 the roof out, the loaf instead', 'ring + loaf + goat'],
  ['long one: swap the ring for the loaf one, it is funnier', 'loaf + roof + goat'],
  ['the long one also wide, but under 20 seconds', 'long changed 16:9 up to 20 seconds beside'],
])('“%s” changes what was put together, and nothing else', (text, plan) => {
  expect(planAfter([text])).toBe(plan)
})

// A title can lead to either reading: "start best of bruno with the goat" reorders the stories
// inside, while "open the evening with Best of Bruno" moves the whole clip to the front of the
// list.
test.each([
  ['the goat should come first inside best of Bruno', 'goat + ring + roof'],
  ['start best of bruno with the goat', 'goat + ring + roof'],
  ['And open the evening with Best of Bruno, then the rest as it is', 'long ring roof goat loaf'],
  ['the film comes first in the list', 'long ring roof goat loaf'],
  [
    'in the bruno thing i want the goat first, then the rest. and replace the loaf with the trumpet',
    'loaf replaced, goat + ring + roof, another new',
  ],
])('“%s” speaks of a clip by the title that it was given', (text, plan) => {
  // Both the results and their titles are copied, since MADE is shared and a title written into it
  // would leak into the other tests.
  const results = { ...MADE.results!, titles: [...MADE.results!.titles] }
  results.titles[results.projectIds.indexOf('long')] = 'Best of Bruno'
  expect(planAfter([text], { there: { ...MADE, results }, facts: FACTS })).toBe(plan)
})

test.each([
  ['the roof out of the long one, the trumpet in instead', 'ring + TRUMPET + goat'],
  [
    'the trumpet is still missing in the long one, put it in at the end',
    'ring + roof + goat + TRUMPET',
  ],
  ['put the trumpet story into the long one, before the roof', 'ring + TRUMPET + roof + goat'],
  [
    'now the same long one in wide for the website, with the trumpet at the end',
    'ring + roof + goat + TRUMPET 16:9 beside',
  ],
  ['could the long one begin with the trumpet?', 'TRUMPET + ring + roof + goat'],
])('“%s” brings a story in that no clip shows', (text, plan) => {
  // No clip stands for this story, so the plan spells it out by its words. TRUMPET in the rows is
  // a short form that is swapped for them before comparing, once per row.
  const trumpet =
    'A man once paid with a trumpet. I have never played it, but it hangs above the till.'
  expect(planAfter([text])).toBe(plan.replace('TRUMPET', trumpet))
})

test('a story comes in by what it is called, also where another one tells more of that', () => {
  // Each story is called by its own words here, so that "trumpet" can be found in a name.
  const titleWithin = (part: Part): string => FACTS.saidWithin(part)
  // Whatever is asked, the first story scores 0.9 and the others 0. A choice by score alone would
  // thus favour the first one over the one that is called by the word.
  const toldOf: Facts['toldOf'] = (_, stories) => stories.map((_each, at) => (at === 0 ? 0.9 : 0))
  const own = { ...FACTS, titleWithin, toldOf }
  const { clips } = withText(MADE, 'in the long one swap the roof part for the trumpet', own)
  // Without a long clip in the plan, cut is undefined and the match below fails, instead of the
  // destructuring throwing.
  const { cut } = clips!.find(({ projectId }) => projectId === 'long') ?? {}
  expect(cut?.told).toMatch(/trumpet/)
})

// One message holds orders for several clips, and none may spill over. In "clips 1 and 5 wide, and
// take the roof out of the long one", clip 5 gets both changes in one entry, ring + goat 16:9,
// while clip 1 only turns wide. "Replaced" marks a clip that is dropped.
test.each([
  [
    'keep only the goat and the ring in the long one, and the short ones all wide',
    'ring changed 16:9, roof changed 16:9, goat changed 16:9, loaf changed 16:9, goat + ring',
  ],
  [
    'best of is too long, throw out the roof part. and do me clips 1 and 4 in wide too',
    'ring changed 16:9 beside, loaf changed 16:9 beside, ring + goat',
  ],
  [
    'clips 1 and 5 wide, and take the roof out of the long one',
    'ring changed 16:9, ring + goat 16:9',
  ],
  [
    'make the first two wide, and swap the order in the fifth: first the goat, then the ring',
    'ring changed 16:9, roof changed 16:9, goat + ring + roof',
  ],
  [
    'the long one without the roof pls, and the goat one also square',
    'goat changed 1:1 beside, ring + goat',
  ],
  [
    'the goat should come first in the long one after all and the ring at the end. And the loaf is too sad, please drop it',
    'loaf replaced, goat + roof + ring',
  ],
  [
    "the long one without the roof. the single clips aren't needed any more then, apart from the loaf",
    'ring replaced, roof replaced, goat replaced, ring + goat',
  ],
  [
    'put the goat first in the long one, and lose the first clip',
    'ring replaced, goat + ring + roof',
  ],
])('“%s” does each for its own clip', (text, plan) => {
  expect(planAfter([text])).toBe(plan)
})

// With only loaf and long left, roof, goat and ring have no clip of their own, so ordering them
// means the order inside long. The loaf still has one, so "loaf first" moves it in the list.
test.each([
  [
    'roof first, then the goat, ring last. and the loaf in wide',
    'loaf changed 16:9, roof + goat + ring',
  ],
  ['the long one first, then the loaf', 'long loaf'],
  ['loaf first', 'loaf long'],
])('“%s” orders what no clip shows by itself where it is shown', (text, plan) => {
  const left = ['loaf', 'long']
  // The results are fetched for the same ids as made, so that places in the one fit the other.
  const there = { ...MADE, made: left, results: FACTS.resultsOf(left) }
  expect(planTold(withText(there, text, FACTS))).toBe(plan)
})

test.each([
  ['too long. split it up again, 3 clips', 'ring roof goat'],
  ['now these three stories as single clips, too', 'ring roof goat'],
  ['the same parts on their own please, square', 'ring roof goat'],
])('“%s” makes a clip of each story that is shown there', (text, stories) => {
  const left = ['loaf', 'long']
  const there = { ...MADE, made: left, results: FACTS.resultsOf(left) }
  const { clips = [], shows = [], aspect } = withText(there, text, FACTS)
  expect(shows.map((told) => storyOf([told])).join(' ')).toBe(stories)
  // The two clips that are there come first and stay, even after "split it up again". The three
  // single ones are added behind them.
  expect(clips.map(({ becomes }) => becomes)).toEqual(['kept', 'kept', 'new', 'new', 'new'])
  expect(aspect).toBe(text.includes('square') ? '1:1' : '9:16')
})

// "old" is the version that long came from. Bringing it back takes long out of the set, unless the
// message also says to keep the new one, as in the second row.
test.each([
  ['the joined one was better the first way, so please put it back to how it was', 'ring old'],
  ['I want the long one as it was. Keep the new one too.', 'ring old long'],
  ['put the long one back to how it was, and drop the ring', 'old'],
])('“%s” brings an earlier version of it back', (text, set) => {
  // The former clip borrows the contents and results of long, as an earlier version without any
  // results would not be brought back.
  const facts: Facts = {
    ...FACTS,
    shownIn: (id) => FACTS.shownIn(id === 'old' ? 'long' : id),
    // The lookup goes by long, but the ids are put back as they were asked for, so that "old" is
    // still found under its own id.
    resultsOf: (ids) => ({
      ...FACTS.resultsOf(ids.map((id) => (id === 'old' ? 'long' : id))),
      projectIds: ids,
    }),
  }
  const left = ['ring', 'long']
  // An earlier version is looked for among the ids in sets that are no longer in made. Here that
  // leaves just "old", so "the first way" and "as it was" end at the same clip.
  const there = { ...MADE, made: left, results: facts.resultsOf(left), sets: [['ring', 'old']] }
  // The successor entry ties "old" to long; without it, "old" would not count as an earlier
  // version of that clip.
  const next = withText({ ...there, successors: { old: 'long' } }, text, facts)
  expect(next.made!.join(' ')).toBe(set)
})

// Goat and roof have single clips here, so "goat first, then the roof" sorts the list and leaves
// the inside of long alone. Unnamed clips follow in their former order: goat, roof, then ring,
// loaf, long.
test.each([
  ['put the long one first', 'long ring roof goat loaf'],
  ['goat first, then the roof', 'goat roof ring loaf long'],
  ['drop the loaf one, and the long one last', 'ring roof goat long'],
  ['keep the long one, drop the loaf', 'ring roof goat long'],
  ["don't touch the long one. The single goat can go", 'ring roof loaf long'],
  ['the long one can go, the single ones are enough', 'ring roof goat loaf'],
  ["the single goat can go, since it's in the long one anyway", 'ring roof loaf long'],
])('“%s” is said of the clips, and not of what they show', (text, order) => {
  expect(planAfter([text])).toBe(order)
})

// A later message builds on the plan of the earlier one. After goat + ring + roof, "the ring
// should be last in there" gives goat + roof + ring, whereas "the goat one square" goes to the
// single goat clip.
test.each([
  [
    ['in the long one the goat first', 'no, the ring should be last in there'],
    'goat + roof + ring',
  ],
  [['in the long one the goat first', 'roof, then goat, then ring'], 'roof + goat + ring'],
  [['in the long one the goat first', 'and without the roof'], 'goat + ring'],
  [
    ['in the long one the goat first', 'also in square'],
    'goat + ring + roof, goat + ring + roof 1:1',
  ],
  [
    ['in the long one the goat first', 'the goat one square'],
    'goat changed 1:1, goat + ring + roof',
  ],
])('after %j it shows %s', (texts, plan) => {
  expect(planAfter(texts)).toBe(plan)
})

// Neither message names a clip. As long is the newest, the loaf goes into it: at the end by
// default, or second where the message says so.
test.each([
  ['you forgot the loaf', 'ring + roof + goat + loaf'],
  ['You left out the loaf, it comes second, after the ring.', 'ring + loaf + roof + goat'],
])('right after only that was made, “%s” is said of it', (text, plan) => {
  expect(planTold(withText({ ...MADE, newest: ['long'] }, text, FACTS))).toBe(plan)
})
