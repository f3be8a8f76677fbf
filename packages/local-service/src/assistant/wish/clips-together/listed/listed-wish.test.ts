/*
 * Sends chat messages about finished clips through `withText` and checks which plan results, above
 * all which clips and untold stories end up joined, in what order, shape and length. `planTold`
 * flattens a wish into one line of text, so a row needs just a message and the expected line. Most
 * tables start from the shared `MADE` and `FACTS`. The later ones feed a second message into the
 * wish that the first one left, to check how an existing plan is extended, replaced or reordered.
 */
import { expect, test } from 'vitest'

import type { JoinedClip } from '../../../../runs/brief.ts'
import { BAKERS, finishedClips } from '../../testing/finished-clips.ts'
import { withText } from '../../text-wish.ts'
import type { Wish } from '../../wish.ts'

/**
 * The order of the keys is the numbering that messages use: the clips of `BAKERS` come first, so
 * the goat is number 3 and the loaf number 4. Adding a key before them would shift "clip 3" and
 * "the last two" in many rows. The keys also come back as the `projectId` that `planTold` prints.
 * The sentences matter too: "the hard one" means the loaf because of "hard as a brick".
 */
const { made: MADE, facts: FACTS } = finishedClips({
  ...BAKERS,
  goat: ['We bought a goat for the orchard.', 'She ate the laundry first.'],
  loaf: ['My first loaf was hard as a brick.', 'The neighbour built a wall with it.'],
})

/**
 * Names a story that has no finished clip by a telling word in its first part; further parts are
 * not looked at. The list is tried in order, so a part with two of these words gets the earlier
 * one. With no match the result is undefined, which `join` writes as nothing, leaving a bare "ring
 * + " in the line. It reads the shared `FACTS`, even for a test that builds facts of its own.
 */
const storyOf = ({ parts: [part] }: JoinedClip): string | undefined =>
  ['van', 'stars', 'oven', 'trumpet'].find((name) => FACTS.saidWithin(part!).includes(name))

/** What a plan does with finished clips, and what it puts together */
const planTold = ({ clips = [] }: Wish): string =>
  clips
    .flatMap(({ projectId, becomes, joins, aspect, lasting }) => {
      // Upright 9:16 counts as the normal shape and is left out, so "16:9" in an expected line
      // means that the plan departs from it. The comparison gives false for 9:16, and
      // `filter(Boolean)` drops that as well as a missing length.
      const look = [aspect !== '9:16' && aspect, lasting].filter(Boolean)
      // Joined clips return here, before `becomes` is looked at. A goat and a ring in widescreen
      // give "goat + ring 16:9", and a limit adds "up to 60 seconds" behind that.
      if (joins)
        return [joins.map((each) => each.projectId ?? storyOf(each)).join(' + '), ...look].join(' ')
      // Kept clips vanish from the line, so a row cannot tell "kept" from "not in the plan". A
      // changed clip is printed without its new format: "2 wide" gives just "roof changed". An
      // entry without a `projectId` becomes "another new".
      return becomes === 'kept' ? [] : `${projectId ?? 'another'} ${becomes}`
    })
    .join(', ')

// The order inside an expected line counts. Entries for finished clips come first, and a joined
// clip goes before the first other new one, or at the end if there is none: "ring + loaf, another
// new". Where a clip is replaced and all are then joined, the newcomer takes its place: with the
// trumpet for number 3, "all four" are ring, roof, trumpet and loaf. A wish for "max 60 s" reads
// "up to", while "1 minute" reads "about 60 seconds".
test.each([
  // Groups are sets, and what is said of single ones orders these.
  ['join clips 1 to 3 into one, max 60 s. singles stay', 'ring + roof + goat up to 60 seconds'],
  ['clips 2, 3 and 4 joined, all three', 'roof + goat + loaf'],
  ['a compilation of all the upright ones, roof at the end', 'ring + goat + loaf + roof'],
  [
    'all of them in one long clip for our foyer, widescreen, goat first',
    'goat + ring + roof + loaf 16:9',
  ],
  ['make one video from all of them except the roof, loaf first', 'loaf + ring + goat'],
  ['my finished clips in one: loaf, goat, ring, and the roof last', 'loaf + goat + ring + roof'],
  ['one film out of 4, 1 and 3, in this order', 'loaf + ring + goat'],
  ['the loaf and the ring: join them', 'loaf + ring'],
  // Finished clips and stories that none shows yet, in the words of people in a hurry
  ['one vid: loaf, trumpet, ring. rest stays', 'loaf + trumpet + ring'],
  [
    'take the last one out n make one vid w the ring, the goat n the trumpet',
    'loaf replaced, ring + goat + trumpet',
  ],
  ['put the first n the last together n add one new one', 'ring + loaf, another new'],
  [
    'the goat one is lovely, put it first and stick the ring after it, all in one video',
    'goat + ring',
  ],
  [
    'the ring one is too short, put the trumpet story behind it. and the loaf can go',
    'loaf replaced, ring + trumpet',
  ],
  [
    'Please put the roof first and after that the goat in one longer video in addition, for the website, wide.',
    'roof + goat 16:9',
  ],
  ['put the first two together for youtube, second one first', 'roof + ring 16:9'],
  [
    'everything in one film of two minutes, but without the roof, that would be too sad for the party',
    'ring + goat + loaf about 2 minutes',
  ],
  [
    "put number 1 and the goat one into one video, but the goat first and then 1. And the single ones I don't need any more then.",
    'ring replaced, goat replaced, goat + ring',
  ],
  [
    'first two + trumpet as one vid pls, for the website (wide). leave the singles',
    'ring + roof + trumpet 16:9',
  ],
  ['attach the goat to the ring one', 'ring + goat'],
  ['could you hang the goat onto the ring, as one clip? The loaf stays', 'ring + goat'],
  ['the roof one can go to the front, and the first two in one, wide', 'ring + roof 16:9'],
  ['1, 3, 4 one clip, in the order 4, 1, 3. rest stays', 'loaf + ring + goat'],
  ['last thing, promise: glue the first two together, wide', 'ring + roof 16:9'],
  ['Goat and loaf. Could you put those two together into one clip, loaf first?', 'loaf + goat'],
  ['join the ring and the goat, each of them only short', 'ring + goat'],
  ['make me a trailer, one video with the ring, the goat and the loaf', 'ring + goat + loaf'],
  ['make a longer one out of the ring and the goat', 'ring + goat'],
  ['put the goat in the ring clip', 'ring + goat'],
  ['make the ring one longer by adding the trumpet story', 'ring + trumpet'],
  ['make the goat and the loaf into one clip and keep the others', 'goat + loaf'],
  [
    'i need a 1 minute video for the shop window with the ring, the roof and the goat, wide',
    'ring + roof + goat 16:9 about 60 seconds',
  ],
  ['u forgot the joined one, ring + roof in one clip', 'ring + roof'],
  [
    'Excuse me, two things: could you please put the last two together into one video, because they belong together for me, and make the ring one square?',
    'ring changed, goat + loaf',
  ],
  ['I mean numbers 1 and 3: please put these together into one video', 'ring + goat'],
  [
    'The two with the food, I mean the goat and the loaf, could they go together into one, with the hard one first?',
    'loaf + goat',
  ],
  [
    'I would like a longer video of both family clips in one, first the goat and then the ring, as a teaser for the fair',
    'goat + ring',
  ],
  [
    'stick all four together as one reel, order: loaf, ring, goat, roof',
    'loaf + ring + goat + roof',
  ],
  ['can the ring one get the trumpet stuck on the end', 'ring + trumpet'],
  [
    'replace number 3 by the trumpet. then all four glued together as a fifth video',
    'goat replaced, ring + roof + trumpet + loaf, another new',
  ],
  [
    'can the first 2 be one long video too? with a bit of the trumpet in it',
    'ring + roof + trumpet',
  ],
  [
    'one big video with everything we have so far, loaf first, roof last',
    'loaf + ring + goat + roof',
  ],
  ['put the trumpet at the start of clip 3', 'trumpet + goat'],
  ['No new video. Clip 3: add the trumpet at its end.', 'goat replaced, goat + trumpet'],
  ['Clip 1 stays what it is, just wide. Add the trumpet to clip 3', 'ring changed, goat + trumpet'],
  // Each of several has its own list.
  [
    'two long ones, wide: the goat and the ring in one, the loaf and the roof in the other',
    'goat + ring 16:9, loaf + roof 16:9',
  ],
  ['1 and 2 in one video, 3 and 4 in the other', 'ring + roof, goat + loaf'],
  ['two videos: the ring with the roof, and the goat with the loaf', 'ring + roof, goat + loaf'],
  ['a mashup pls: 2 and 4 in one, 1 and 3 in the other', 'roof + loaf, ring + goat'],
  ['two joined clips: 1+2 and 3+4. all four singles stay', 'ring + roof, goat + loaf'],
  [
    'the goat and the ring in one video, and one of the loaf and the roof',
    'goat + ring, loaf + roof',
  ],
  // All else is done as if it had been sent alone, and what is put together goes only where somebody says so.
  [
    'merge the goat and the loaf, loaf first, and make the ring one square',
    'ring changed, loaf + goat',
  ],
  [
    'the first two as one wide video, plus the trumpet story as a reel',
    'ring + roof 16:9, another new',
  ],
  [
    'the first 3 as one wide video for youtube, ring last. and the trumpet guy as a new square one',
    'roof + goat + ring 16:9, another new',
  ],
  [
    'put 1 and 3 together in one video, and then take the two out',
    'ring replaced, goat replaced, ring + goat',
  ],
  [
    "join the ring and the loaf, i don't need the single ones then",
    'ring replaced, loaf replaced, ring + loaf',
  ],
  [
    "join the ring and the loaf, the single wide ones aren't needed any more",
    'ring replaced, loaf replaced, ring + loaf',
  ],
  [
    'please combine the goat and the roof. the other two can go',
    'ring replaced, loaf replaced, goat + roof',
  ],
  ['join 1 and 3, and 2 wide', 'roof changed, ring + goat'],
  [
    'the ring and the trumpet in one clip. replace the goat one with it',
    'goat replaced, ring + trumpet',
  ],
  // What is said of others, or of a part of these, takes none of them out.
  ['join the ring and the goat. drop the other loaf one', 'loaf replaced, ring + goat'],
  [
    'put the ring and the goat in one video. it should stay under a minute',
    'ring + goat up to 60 seconds',
  ],
])('“%s” plans %s', (text, plan) => {
  // Each row starts again from the same `MADE`, so the rows hold independently only as long as
  // `withText` leaves its first argument unchanged.
  expect(planTold(withText(MADE, text, FACTS))).toBe(plan)
})

// These messages name several clips, or even say "one video", yet ask for a format, an order or
// single lines.
test.each([
  'make all of them wide',
  'the goat and the ring in the same format please',
  'one line each from the ring and the roof, all in one video',
  'the goat first, the loaf last',
  'bring the clips into this order: goat, loaf, ring',
])('“%s” lists nothing that is to be shown in full', (text) => {
  // A joined entry without `lasting` is one that runs as long as its parts. A joined clip with a
  // set length passes, and so does a wish without clips, since `some` on an empty list is false.
  const { clips = [] } = withText(MADE, text, FACTS)
  expect(clips.some(({ joins, lasting }) => joins && !lasting)).toBe(false)
})

// The messages are wrapped in a second array because `test.each` spreads a row over the
// parameters; without it `texts` would be the first message only.
test.each([
  [['put the zebra and the goat together in one wide video', '3, 1 n the trumpet']],
  [['one more clip', 'no, just one wide vid with the goat, the ring n the trumpet']],
])('%j ends in a wide clip of finished ones and of a story that none shows', (texts) => {
  // Here `open` is carried over, unlike in the tables below, because the second message may answer
  // a question. "3, 1 n the trumpet" says nothing of the format, so 16:9 has to come from the
  // first message, whose order is held until the answer.
  const plan = texts.reduce((wish, text) => withText(wish, text, FACTS), MADE)
  expect(planTold(plan)).toBe('goat + ring + trumpet 16:9')
})

// "Another one" adds a joined clip, "no" replaces the planned one, and a new list that shares the
// ring with the old one takes over from it.
test.each([
  ['and the goat and the loaf in another one', 'ring + roof, goat + loaf'],
  ['no, join the goat and the loaf', 'goat + loaf'],
  ['now the ring and the goat in one', 'ring + goat'],
])('beside a plan for the ring and the roof in one clip, “%s” leaves %s', (text, plan) => {
  // Clearing `open` makes the next message a fresh one on a settled plan, while the planned clips
  // stay in the wish.
  const open = withText(MADE, 'join the ring and the roof', FACTS)
  expect(planTold(withText({ ...open, open: undefined }, text, FACTS))).toBe(plan)
})

// Numbers and "both" now count the two planned clips and not the finished ones: "the second one"
// is goat + loaf. "The loaf first" reorders only the clip that holds the loaf, and "all in one"
// strings the parts of both together in their order.
test.each([
  ['the second one wide', 'ring + roof, goat + loaf 16:9'],
  ['both wide', 'ring + roof 16:9, goat + loaf 16:9'],
  ['the loaf first', 'ring + roof, loaf + goat'],
  ['add the trumpet to the first one', 'ring + roof + trumpet, goat + loaf'],
  ['only the first one', 'ring + roof'],
  ['no, all in one', 'ring + roof + goat + loaf'],
])('of two that are put together, “%s” leaves %s', (text, plan) => {
  const open = withText(MADE, '1 and 2 in one video, 3 and 4 in the other', FACTS)
  expect(planTold(withText({ ...open, open: undefined }, text, FACTS))).toBe(plan)
})

// The clip `both` shows all of the ring's parts and the van. Asking for the van must bring that
// one part, without the ring's.
test('a story that only a joined clip shows comes by itself, and not with all that this shows', () => {
  // `finishedClips` gets only a line of its own for `both`, so `shownIn` is overridden below to
  // make it a joined clip; other ids still answer with their own parts.
  const { made, facts } = finishedClips({ ...BAKERS, both: ['We never found out whose it was.'] })
  const [van] = facts.storiesTold()
  const joined = [...facts.partsOf('ring'), { ...van!, isJoint: true as const }]
  const shownIn: typeof facts.shownIn = (id) => (id === 'both' ? joined : facts.partsOf(id))
  const plan = withText(made, 'one video of the roof, the van and the stars', { ...facts, shownIn })
  expect(planTold(plan)).toBe('roof + van + stars')
})

test('whoever wants no new clip has the old one go for what is put together', () => {
  // This first message alone leaves the goat clip standing beside the joined one. Only the refusal
  // of a new clip turns the goat to "replaced", which matches the row above that says both in one
  // message.
  const open = withText(MADE, 'add the trumpet to clip 3', FACTS)
  const next = withText({ ...open, open: undefined }, 'no new clip please', FACTS)
  expect(planTold(next)).toBe('goat replaced, goat + trumpet')
})
