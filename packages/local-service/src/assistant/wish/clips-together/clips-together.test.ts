/*
 * Feeds chat messages one after another to a set of finished clips and checks which clips the plan
 * then makes, changes or takes away. A table row goes through `after`, where the plan from one
 * message is the start for the next, and `planTold` turns the last plan into a short string to
 * compare. The starting plan and its facts come as a pair from `finishedClips` and have to stay
 * together, as the facts answer for the ids in that plan. `withJoined` goes one step further: it
 * finishes a merge first, so that messages meet a joined clip beside its singles.
 */
import { expect, test } from 'vitest'

import { wishAfterResults } from '../finished-clips/after-run.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'

/**
 * Its key comes after those of `BAKERS`, which makes the goat clip 3: "the last one" of three, and
 * "3" in "make 3 square".
 */
const GOAT = ['We bought a goat for the orchard.', 'She ate the laundry first.', 'Then the hat.']
const { made: MADE, facts: FACTS } = finishedClips({ ...BAKERS, goat: GOAT })

/**
 * A fourth clip, so that two can be joined while two others are left to be swapped in or added.
 */
const LOAF = ['My first loaf was hard as a brick.', 'The neighbour built a wall with it.']
const { made: FOUR, facts: FOUR_FACTS } = finishedClips({ ...BAKERS, goat: GOAT, loaf: LOAF })

/** Each message is written beside the card of the plan before it. */
const after = (texts: string[], there: Wish, facts = FACTS): Wish =>
  texts.reduce((wish, text) => withText({ ...wish, open: undefined }, text, facts), there)

/** The clips that a plan puts together, with its shape and length, and what else becomes of clips */
function planTold({ clips = [], made }: Wish): string {
  // Entries keep the order of the plan, so a row lists changed or replaced clips before the joined
  // ones that were added after them.
  const told = clips.flatMap(({ projectId, becomes, joins, aspect, lasting }) => {
    // The order of the names is the order of play, so "ring + roof" and "roof + ring" are
    // different results.
    const names = joins?.map((each) => each.projectId).join(' + ')
    // Upright 9:16 goes unsaid, and a row names a shape only where it differs: 16:9 with a length
    // gives "ring + roof 16:9 about 10 seconds".
    const look = [aspect !== '9:16' && aspect, lasting].filter(Boolean).join(' ')
    if (names) return [names, look].filter(Boolean).join(' ')
    // Kept clips vanish from the string, so a row can't tell a kept clip from one that the plan
    // lacks.
    return becomes === 'kept' ? [] : `${projectId ?? 'another'} ${becomes}`
  })
  // A plan without clips of its own is told by the ids that are left in `made`, as after "drop the
  // joined one".
  return clips.length > 0 ? told.join(', ') : made!.join(', ')
}

// Lengths count in two ways here: "10 seconds of each" adds up over two stories to about 20
// seconds, while "2 long ones, 10 seconds each" gives both joined clips about 10. Taking the ring
// out of a join of two would leave a single clip, and there the plan stays as it was.
test.each([
  [['stick them all together into one'], 'ring + roof + goat'],
  [['put the first two into one video'], 'ring + roof'],
  [['merge the goat one and the ring one'], 'goat + ring'],
  [['one long video out of these, landscape, the goat one first'], 'goat + ring + roof 16:9'],
  [['put the ring one onto the end of the roof one'], 'roof + ring'],
  [['everything except the last one in one video'], 'ring + roof'],
  [['join them all, 15 seconds at most'], 'ring + roof + goat up to 15 seconds'],
  [['combine the first two and delete the originals'], 'ring replaced, roof replaced, ring + roof'],
  [
    ["join the first two. I don't need them separately any more"],
    'ring replaced, roof replaced, ring + roof',
  ],
  [
    ['one clip of the first two, instead of the separate ones'],
    'ring replaced, roof replaced, ring + roof',
  ],
  [['join the first two, 10 seconds of each'], 'ring + roof about 20 seconds'],
  [
    ['2 long ones, wide, 10 seconds each: the first two together, and the last two together'],
    'ring + roof 16:9 about 10 seconds, roof + goat 16:9 about 10 seconds',
  ],
  [['join the first two', 'without the ring one'], 'ring + roof'],
  [['put the ring one and the goat together. keep the singles'], 'ring + goat'],
  [['merge 1 and 2, make 3 square'], 'goat changed, ring + roof'],
  [['put the last two together and drop the first one'], 'ring replaced, roof + goat'],
  [['merge 1 and 2', 'and the third one too'], 'ring + roof + goat'],
  [['merge 1 and 2', 'no, 1 and 3'], 'ring + goat'],
  [['join clips 3 and 2 into one. not clip 1'], 'goat + roof'],
  [['join them all', 'the goat one first', 'square, please'], 'goat + ring + roof 1:1'],
  [['join them all', 'make the first one wide'], 'ring changed, ring + roof + goat'],
  [['put all three into one video, roof first. goat last'], 'roof + ring + goat'],
  [['glue the ring and the roof together? ring at the end'], 'roof + ring'],
  [['combine 1, 2 and 3, order 3 1 2'], 'goat + ring + roof'],
  [['the first two together as one clip, keep the rest as it is'], 'ring + roof'],
  [['join ring + goat, both upright and wide'], 'ring + goat, ring + goat 16:9'],
  [['join them all for YouTube'], 'ring + roof + goat 16:9'],
  [['all 3 in one video. goat first, ring last'], 'goat + roof + ring'],
  [['join them all in this order: goat, ring, roof'], 'goat + ring + roof'],
  [['join them all, starting with the roof, then the goat'], 'roof + goat + ring'],
  [['swap the first and last, and make one video out of all of them'], 'goat + roof + ring'],
  [['merge them all in reverse order'], 'goat + roof + ring'],
  [['join them all', 'no, ring last'], 'roof + goat + ring'],
  [
    ['put 1 and 2 into one video, ring last. and a square version too'],
    'roof + ring, roof + ring 1:1',
  ],
  [['put the first two into one video, wide and square'], 'ring + roof 16:9, ring + roof 1:1'],
  [['join them all, square, and keep the singles'], 'ring + roof + goat 1:1'],
  [['join them all', 'also in wide'], 'ring + roof + goat, ring + roof + goat 16:9'],
  [
    ['merge 1 and 2', 'no, roof first, then ring. and i need it wide and square, both'],
    'roof + ring 16:9, roof + ring 1:1',
  ],
  // What else was ordered is still to be done once that is corrected.
  [['merge 1 and 2, make 3 square', 'no, 1 and 3'], 'goat changed, ring + goat'],
  [
    ['combine the first two and delete the originals', 'no, 1 and 3'],
    'ring replaced, goat replaced, ring + goat',
  ],
])('after %j, a plan has %s', (texts, plan) => {
  expect(planTold(after(texts, MADE))).toBe(plan)
})

// The row's message comes second, after all four were joined as ring, roof, goat, loaf. "Drop the
// goat clip and the loaf, ring last" first leaves ring + roof, and then the ring moves behind the
// roof. The last two rows change or remove single clips, and the joined one still shows all four.
test.each([
  ['take the ring and the goat out of that video', 'roof + loaf'],
  ['there is still goat in there, goat out completely', 'ring + roof + loaf'],
  ['leave the third one out of the new video, just the ring and the roof', 'ring + roof'],
  ["the goat doesn't fit in there, take it out", 'ring + roof + loaf'],
  ['get rid of the goat and start with the loaf', 'loaf + ring + roof'],
  ['the new one should only be goat and roof', 'goat + roof'],
  ['the loaf, the ring. nothing else', 'loaf + ring'],
  ['drop the goat clip and the loaf, ring last', 'roof + ring'],
  // What is said of the clips themselves is none of it.
  ['make the goat one wide', 'goat changed, ring + roof + goat + loaf'],
  [
    'the singles can go',
    'ring replaced, roof replaced, goat replaced, loaf replaced, ring + roof + goat + loaf',
  ],
])('of four that are put together, “%s” leaves %s', (text, plan) => {
  expect(planTold(after(['join them all', text], FOUR, FOUR_FACTS))).toBe(plan)
})

// A clip named "instead of" another takes its place in the order: the loaf for the ring turns ring
// + roof into loaf + roof. One that is merely added goes to the end unless a place is told.
test.each([
  ['the loaf instead of the ring', 'loaf + roof'],
  ['swap the roof for the goat', 'ring + goat'],
  ["where's the goat? I want all four in it, ring at the end", 'roof + goat + loaf + ring'],
  ["the loaf isn't in there", 'ring + roof + loaf'],
  ['not those, the last two', 'goat + loaf'],
  ['and the goat in front', 'goat + ring + roof'],
  ['the goat as well, right at the start', 'goat + ring + roof'],
])('of four, two of which are put together, “%s” leaves %s', (text, plan) => {
  expect(planTold(after(['merge 1 and 2', text], FOUR, FOUR_FACTS))).toBe(plan)
})

/**
 * Messages call these clips by words from their lines, such as "scarecrow", while the expected
 * plans go by the keys, such as `crows`.
 */
const GARDEN = {
  hose: ['The garden hose has nearly ended my marriage.', 'It kinked every two metres.'],
  bed: ['I built my raised bed with my uncle.', 'We screwed it together in the garage.'],
  bath: ['I once planted potatoes in an old bathtub.', 'In September I pulled the plug.'],
  crows: ['The crows sat on the scarecrow after two days.', 'He got a hat.'],
}

// In the second row, only the join is corrected, and the clip that was asked back before must
// outlast that.
test.each([
  [['oh no dad wants the scarecrow back!! and put the hose and the bathtub together in one film']],
  [
    [
      'i want the scarecrow back, and put the hose and the bed together',
      'no only hose and bathtub, not the raised bed thing',
    ],
  ],
  [['put the hose and the bathtub together', 'the scarecrow should come back too']],
])('after %j, one clip comes back, and two others are put together', (texts) => {
  const { made, facts } = finishedClips(GARDEN)
  const left = ['hose', 'bed', 'bath']
  // The scarecrow is gone from the current clips and their results, but the earlier set still
  // lists all four.
  const there = { ...made, made: left, results: facts.resultsOf(left), sets: [made.made!] }
  const plan = after(texts, there, facts)
  expect(planTold(plan)).toBe('hose + bath')
  // The string above leaves out kept clips, so the returning one has to be looked up by its flag.
  expect(plan.clips!.find(({ isBack }) => isBack)?.projectId).toBe('crows')
})

/** The same with a clip that was put together of the first two */
function withJoined(): [Wish, typeof FACTS] {
  const [ring, roof] = ['ring', 'roof'].map((id) => FACTS.partsOf(id)[0]!)
  // The joined clip shows the same parts as its two singles, and the second is marked as following
  // a joint.
  const parts = [ring!, { ...roof!, isJoint: true as const }]
  const { made, facts } = finishedClips({
    ...BAKERS,
    goat: GOAT,
    both: [...BAKERS.ring, ...BAKERS.roof],
  })
  // Only `both` gets parts of its own making; other ids are still answered by the first facts.
  const shownIn: typeof FACTS.shownIn = (id) => (id === 'both' ? parts : FACTS.partsOf(id))
  const own = { ...facts, shownIn, partsOf: shownIn }
  const plan = { ...after(['merge 1 and 2'], MADE), isDone: true }
  // Callers need the returned facts, since `FACTS` knows nothing of `both`.
  return [wishAfterResults({ ...plan, makings: made.makings }, { projectIds: ['both'] }, own), own]
}

// A joined clip counts as the stories that it shows: put together with the goat, "the roof first",
// it comes apart into roof + goat + ring. "Put them all into one video" likewise shows the ring
// and the roof once, not twice.
test.each([
  ['make it square', 'both changed'],
  ['the ring one square', 'ring changed'],
  ['drop the joined one', 'ring, roof, goat'],
  ['delete the originals', 'both'],
  ['singles can go now', 'both'],
  ['keep the long one, the three singles go', 'both'],
  ['put them all into one video', 'ring + roof + goat'],
  ['put the goat and the joined one together, the roof first', 'roof + goat + ring'],
  [
    'join the goat and the roof, the single ones can go then',
    'ring replaced, roof replaced, goat replaced, goat + roof',
  ],
  ['the same with the goat instead of the ring', 'both changed'],
  ['add the goat one to the joined one', 'both changed'],
])('one that was put together is none of its clips: “%s”', (text, told) => {
  const [there, facts] = withJoined()
  expect(planTold(after([text], there, facts))).toBe(told)
})

test('a finished summary is corrected like one that is planned, and gives way to what comes of that', () => {
  const [joined, facts] = withJoined()
  // The kind is kept by clip id, and it is what lets "the summary" in a message find this clip.
  const there: Wish = { ...joined, compilations: { both: 'summary' } }
  const plan = after(['the summary should start with the roof'], there, facts)
  expect(planTold(plan)).toBe('both replaced, roof + ring')
  // The corrected summary stands last, behind the finished clips, and must still be of the same
  // kind.
  expect(plan.clips!.at(-1)!.compilation).toBe('summary')
})
